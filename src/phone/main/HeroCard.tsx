import { ChevronsLeftRight, ChevronsUpDown } from 'lucide-react'
import { type CSSProperties, type KeyboardEvent, type PointerEvent, useLayoutEffect, useRef, useState } from 'react'
import { leave, move, type Spring, springTiming } from '@/ui_kit/movement'
import { MobileSegmentedControl } from '../controls'
import { MARKETPLACE_THEMES, marketplaceLabel } from '../vocab'
import { afterSwipe, chosenOf, pickMarketplace, type ShopChoice, type ShopEntries, type Swipe } from './shopChoice'

const CARD_SPRING: Spring = { stiffness: 500, damping: 40, mass: 1 }
const away = (dx: number, dy: number) => ({
  transform: `translate(${60 * dx}px, ${60 * dy}px) scale(0.94)`,
  opacity: 0,
})

/** The arrow keys do what a swipe does. */
const KEYS: Record<string, Partial<Swipe>> = {
  ArrowRight: { x: -100 },
  ArrowLeft: { x: 100 },
  ArrowDown: { y: -100 },
  ArrowUp: { y: 100 },
}

const MOST_IN_SIGHT = 6

interface Props {
  entries: ShopEntries
  choice: ShopChoice
  onChange: (choice: ShopChoice) => void
}

/** Tells whose figures are shown, and swipes to another ФОП or marketplace. */
export function HeroCard({ entries, choice, onChange }: Props) {
  const { entry, ring, marketplace } = chosenOf(entries, choice)
  const [left, setLeft] = useState<ShopChoice | null>(null)
  const area = useRef<HTMLElement>(null)

  function change(next: ShopChoice) {
    const chosen = chosenOf(entries, next)
    if (chosen.entry === entry && chosen.marketplace === marketplace) return
    setLeft(choice)
    onChange(next)
  }
  const onHeroSwipe = (swipe: Swipe) => change(afterSwipe(entries, choice, swipe))
  const swiping = useSwipe(onHeroSwipe)
  function handleKey({ key }: KeyboardEvent) {
    if (KEYS[key]) onHeroSwipe({ x: 0, y: 0, vx: 0, vy: 0, ...KEYS[key] })
  }

  useLayoutEffect(() => {
    const [coming, going] = area.current?.children ?? []
    if (!left || !coming || !going) return
    const [dx, dy] = choice.direction
    const timing = springTiming(CARD_SPRING)
    move(coming, [away(dx, dy), {}], timing)
    return leave([move(going, [away(-dx, -dy)], timing)], () => setLeft(null))
  }, [left, choice.direction])

  return (
    <div className="ph-hero-block">
      <section
        ref={area}
        className="ph-hero"
        aria-label="ФОП і маркетплейс"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: without a finger, the arrow keys turn the card
        tabIndex={0}
        data-stacked={entries.length > 1 || undefined}
        style={gradientOf(entries, choice)}
        onKeyDown={handleKey}
        {...swiping}
      >
        <Face entries={entries} choice={choice} />
        {left && <Face entries={entries} choice={left} isLeaving />}
      </section>
      {ring.length > 1 && (
        <MobileSegmentedControl
          label="Маркетплейс"
          // Who also sells on sites of his own would find their names cut.
          fit={ring.length > MOST_IN_SIGHT}
          options={ring.map((key) => [key, key === 'all' ? 'Усі' : marketplaceLabel(key)] as const)}
          value={marketplace}
          onChange={(key) => change(pickMarketplace(entries, choice, key))}
        />
      )}
    </div>
  )
}

const gradientOf = (entries: ShopEntries, choice: ShopChoice) =>
  ({ '--gradient': MARKETPLACE_THEMES[chosenOf(entries, choice).mp].gradient }) as CSSProperties

function Face({ entries, choice, isLeaving }: Omit<Props, 'onChange'> & { isLeaving?: boolean }) {
  const { entry, ring, marketplace } = chosenOf(entries, choice)
  return (
    <div className="ph-hero-card" aria-hidden={isLeaving} style={gradientOf(entries, choice)}>
      <small>
        {marketplaceLabel(marketplace)}
        {entry.isAggregate && <span>Зведено</span>}
      </small>
      <h2 className="ph-cut">{entry.name}</h2>
      <p>
        {ring.length > 1 && (
          <span>
            <ChevronsLeftRight size={14} aria-hidden /> інший маркетплейс
          </span>
        )}
        {entries.length > 1 && (
          <span>
            <ChevronsUpDown size={14} aria-hidden /> інший ФОП
          </span>
        )}
      </p>
    </div>
  )
}

/** A finger that has rested this long before it lifts has no speed. */
const RESTED_MS = 80
/** A tap trembles by a few pixels, at any speed. */
const LEAST_TRAVEL = 6

function useSwipe(onSwipe: (swipe: Swipe) => void) {
  const track = useRef<Swipe & { fromX: number; fromY: number; time: number }>(null)
  return {
    onPointerDown({ currentTarget, pointerId, clientX, clientY, timeStamp }: PointerEvent) {
      currentTarget.setPointerCapture(pointerId)
      track.current = { fromX: clientX, fromY: clientY, x: 0, y: 0, vx: 0, vy: 0, time: timeStamp }
    },
    onPointerMove({ clientX, clientY, timeStamp }: PointerEvent) {
      const last = track.current
      if (!last) return
      const [x, y] = [clientX - last.fromX, clientY - last.fromY]
      const seconds = Math.max(1, timeStamp - last.time) / 1000
      track.current = { ...last, x, y, vx: (x - last.x) / seconds, vy: (y - last.y) / seconds, time: timeStamp }
    },
    onPointerUp({ timeStamp }: PointerEvent) {
      const last = track.current
      track.current = null
      if (!last || Math.hypot(last.x, last.y) < LEAST_TRAVEL) return
      onSwipe(timeStamp - last.time > RESTED_MS ? { ...last, vx: 0, vy: 0 } : last)
    },
  }
}
