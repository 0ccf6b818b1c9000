import { type ReactNode, type Ref, type RefObject, useImperativeHandle, useLayoutEffect, useRef } from 'react'
import { animatedProperty } from './animatedProperty'
import { createLens, drawnScale, type Lens, type LensCalls, type LensLayout, type LensShape, speedShare } from './lens'

// Written on every frame: they must not restyle the copies inside.
animatedProperty('--act', '<number>', '0')
animatedProperty('--gtb-hole', '<number>', '0')

interface GlassTabItem {
  key: string
  label: string
  icon?: ReactNode
  /** Shown inside the lens instead of `icon`. */
  lensIcon?: ReactNode
  badge?: unknown
  /** Receives the item's element, so that a pop-over can stand at it. */
  itemRef?: RefObject<HTMLButtonElement | null>
}
interface Props extends LensCalls {
  items: GlassTabItem[]
  /** An index outside the list hides the lens. */
  activeIndex: number
  variant: 'dock' | 'segment'
  /** Items as wide as their text, in place of equal shares. */
  fit?: boolean
  size?: 'sm'
  theme?: 'light' | 'dark'
  className?: string
  ariaLabel?: string
  ref?: Ref<HTMLDivElement>
}

export function GlassTabBar(props: Props) {
  const { items, activeIndex, variant, fit = false, size, theme, className, ariaLabel, ref } = props
  const bar = useRef<HTMLDivElement>(null)
  const row = useRef<HTMLDivElement>(null)
  const lens = useRef<Lens>(null)
  const calls = useRef<LensCalls>(props)
  const active = useRef(activeIndex)
  const classes = ['gtb', `gtb-${variant}`, fit && 'gtb-fit', size && `gtb-${size}`, theme && `gtb-${theme}`, className]
    .filter(Boolean)
    .join(' ')
  useImperativeHandle(ref, () => bar.current as HTMLDivElement)

  useLayoutEffect(() => {
    calls.current = props
    active.current = activeIndex
    lens.current?.setActive(activeIndex)
  })

  useLayoutEffect(() => {
    if (bar.current?.matches('.gtb-fade-l, .gtb-fade-r')) reveal(bar.current, row.current, activeIndex, 'smooth')
  }, [activeIndex])

  // biome-ignore lint/correctness/useExhaustiveDependencies: other items are other elements to measure and watch
  useLayoutEffect(() => {
    if (!bar.current || !row.current) return
    const buttons = fit ? [row.current, ...row.current.children] : []
    const shape = barShape(bar.current, row.current, variant === 'dock', fit)
    const made = createLens(bar.current, row.current, buttons, shape, () => calls.current, active.current)
    lens.current = made
    const unwatch = fit ? watchFades(bar.current, row.current, () => active.current) : undefined
    return () => {
      made.remove()
      unwatch?.()
    }
  }, [items.map((item) => item.key).join('\n'), variant, fit, classes])

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset draws its own frame
    <div ref={bar} role="group" aria-label={ariaLabel} className={classes}>
      <div ref={row} className="gtb-items">
        {items.map((item, index) => (
          <button
            key={item.key}
            ref={item.itemRef}
            type="button"
            className="gtb-item"
            aria-label={item.label}
            aria-current={index === activeIndex ? 'page' : undefined}
          >
            <ItemIcon item={item} icon={item.icon} />
            <span className="gtb-label">{item.label}</span>
          </button>
        ))}
      </div>
      <LensLayers>
        {items.map((item) => (
          <span key={item.key} className="gtb-item">
            <ItemIcon item={item} icon={item.lensIcon ?? item.icon} />
            <span className="gtb-label" data-label={item.label} />
          </span>
        ))}
      </LensLayers>
    </div>
  )
}

function ItemIcon({ item, icon }: { item: GlassTabItem; icon: ReactNode }) {
  if (!icon && !item.badge) return null
  return (
    <span className="gtb-icon">
      {icon}
      {item.badge ? <span className="gtb-badge" /> : null}
    </span>
  )
}

/** The copies write their text by style sheet, so that searching the page finds each choice once. */
export function LensLayers({ children }: { children: ReactNode }) {
  return (
    <div className="gtb-lens" aria-hidden="true">
      {['gtb-b', 'gtb-r', 'gtb-m'].map((layer) => (
        <div key={layer} className={`gtb-layer ${layer}`}>
          <div className="gtb-clone">{children}</div>
        </div>
      ))}
      <div className="gtb-rim" />
      <div className="gtb-spec" />
    </div>
  )
}

function barShape(bar: HTMLElement, row: HTMLElement, isDock: boolean, isFit: boolean): LensShape {
  // Of the choices themselves: a bar may be wider than all of them together.
  const share = ({ cells }: LensLayout) => cells.reduce((sum, { w }) => sum + w, 0) / cells.length
  return {
    stiffness: isDock ? 300 : 420,
    damping: isDock ? 22 : 30,
    wider: isDock ? 4 : 2,
    lower: isDock ? 10 : 6,
    magnify: 1.1,
    isPulled: false,
    stretch(vx, _vy, isCalm) {
      const speed = isCalm ? 0 : speedShare(vx)
      return [1 + 0.32 * speed, 1 - 0.14 * speed]
    },
    isGrabbed: (distance, layout) => Math.abs(distance) <= 0.6 * share(layout),
    measure: () => measureBar(bar, row, isFit),
    cellAt({ cells }, x) {
      let nearest = 0
      for (const [index, cell] of cells.entries()) {
        if (Math.abs(cell.x - x) < Math.abs((cells[nearest]?.x ?? 0) - x)) nearest = index
      }
      return nearest
    },
    // Between two choices the width passes from one to the other instead of leaping.
    sizeAt({ cells }, x) {
      const after = cells.findIndex((cell) => cell.x > x)
      const left = cells[after < 0 ? cells.length - 1 : after - 1]
      const right = cells[after]
      if (!left || !right) return left ?? right ?? { w: 0, h: 0 }
      const part = (x - left.x) / (right.x - left.x)
      return { w: left.w + (right.w - left.w) * part, h: left.h }
    },
    hold(layout, x) {
      const { cells } = layout
      const slack = 0.15 * share(layout)
      const [first, last] = [cells[0], cells.at(-1)]
      if (!first || !last) return [x, 0]
      return [Math.max(first.x - slack, Math.min(last.x + slack, x)), first.y]
    },
  }
}

function measureBar(bar: HTMLElement, row: HTMLElement, isFit: boolean): LensLayout | null {
  const style = getComputedStyle(bar)
  const pad = Number.parseFloat(style.paddingLeft) || 0
  const width = bar.clientWidth
  const top = isFit ? row.offsetTop : 0
  const height = (isFit && row.offsetHeight) || bar.clientHeight
  const items = [...row.children]
  const share = (width - 2 * pad) / items.length
  if (!(share > 0)) return null
  const y = top + height / 2
  const scale = drawnScale(bar)
  const start = isFit ? bar.getBoundingClientRect().left / scale + bar.clientLeft - bar.scrollLeft : 0
  return {
    cells: items.map((item, index) => {
      if (!isFit) return { x: pad + share * (index + 0.5), y, w: share, h: height }
      const box = item.getBoundingClientRect()
      return { x: (box.left + box.width / 2) / scale - start, y, w: box.width / scale, h: height }
    }),
    copy: { w: width, h: height + top, padX: pad, padY: top },
    row: { x: row.offsetLeft, y: row.offsetTop },
  }
}

/** A side fades only while it hides choices. */
function watchFades(bar: HTMLElement, row: HTMLElement, active: () => number) {
  let isRevealed = false
  const update = () => {
    // The row, not scrollWidth: the swollen lens reaches beyond the last choice.
    const hidden = row.offsetWidth + 2 * row.offsetLeft - bar.clientWidth
    const isOver = hidden > 2 && getComputedStyle(bar).overflowX !== 'visible'
    // Also when a turned phone leaves less room for the row.
    if (isOver && !isRevealed) reveal(bar, row, active(), 'instant')
    isRevealed = isOver
    bar.classList.toggle('gtb-fade-l', isOver && bar.scrollLeft > 2)
    bar.classList.toggle('gtb-fade-r', isOver && bar.scrollLeft < hidden - 2)
  }
  const observer = new ResizeObserver(update)
  observer.observe(bar)
  observer.observe(row)
  bar.addEventListener('scroll', update, { passive: true })
  return () => {
    observer.disconnect()
    bar.removeEventListener('scroll', update)
  }
}

/** Brings the choice into the middle of a row that scrolls. */
function reveal(bar: HTMLElement, row: HTMLElement | null, index: number, behavior: ScrollBehavior) {
  const item = row?.children[index]
  if (!(item instanceof HTMLElement) || !row) return
  const centre = row.offsetLeft + item.offsetLeft + item.offsetWidth / 2
  bar.scrollTo({ left: centre - bar.clientWidth / 2, behavior })
}
