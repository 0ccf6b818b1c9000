import { type CSSProperties, type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { addLayer, focusableIn, levelOf } from './layers'
import { move } from './movement'
import { ThemedPortal } from './ThemedPortal'

interface PopoverProps {
  /** What it hangs on: an element, or a ref to one. */
  anchor: Element | RefObject<Element | null> | null
  /** Escape, or a press outside. */
  onClose: () => void
  children: ReactNode
  align?: 'start' | 'center' | 'end'
  side?: 'below' | 'above' | 'right'
  /** Distance from the anchor. */
  gap?: number
  /** It changes sides when less room than this is left; by default, when its content does not fit. */
  minRoom?: number
  /** At least as wide as the anchor. */
  matchWidth?: boolean
  /** It scrolls inside when its content is higher than this, or than the room there is. */
  maxHeight?: number
  /** At least this; it always lies above what its anchor lies on. */
  zIndex?: number
  role?: 'dialog' | 'menu' | 'listbox' | 'tooltip'
  label?: string
  id?: string
  className?: string
  style?: CSSProperties
  /** Off for lists of suggestions: typing goes on in the field. */
  takesFocus?: boolean
}

const EDGE = 8
const FROM_ANCHOR = [
  { opacity: 0, transform: 'scale(0.97) translateY(-4px)' },
  { opacity: 1, transform: 'none' },
]
const elementOf = (anchor: PopoverProps['anchor']) => (anchor && 'current' in anchor ? anchor.current : anchor)

/** Everything that floats beside something else. Render it while it is open. */
export function Popover({
  anchor,
  onClose,
  children,
  align = 'start',
  side = 'below',
  gap = 6,
  minRoom,
  matchWidth = false,
  maxHeight,
  zIndex = 1300,
  role = 'dialog',
  label,
  id,
  className = '',
  style,
  takesFocus = true,
}: PopoverProps) {
  const box = useRef<HTMLDivElement>(null)
  const [opener] = useState(() => document.activeElement)
  const latest = useRef({ anchor, onClose })
  latest.current = { anchor, onClose }

  useLayoutEffect(() => {
    const panel = box.current
    const target = elementOf(latest.current.anchor)
    if (!panel || !target) return
    const place = () => {
      if (!target.isConnected) return latest.current.onClose()
      // Each time: a dialog that comes together with it finds its own level later.
      panel.style.zIndex = String(Math.max(zIndex, levelOf(target) + 1))
      placeBeside(panel, target, { align, side, gap, minRoom, matchWidth, maxHeight })
    }
    place()
    move(panel, FROM_ANCHOR, { duration: 140, easing: 'cubic-bezier(0.22, 1, 0.36, 1)' })
    const sizes = new ResizeObserver(place)
    sizes.observe(panel)
    sizes.observe(target)
    // In a dialog that is still sliding in, it would stay where the anchor was.
    for (let one: Element | null = target; one; one = one.parentElement)
      for (const { finished } of one.getAnimations())
        finished.then(
          () => panel.isConnected && place(),
          () => {},
        )
    const moved = (event: Event) => {
      if (!(event.target instanceof Node && panel.contains(event.target))) place()
    }
    window.addEventListener('scroll', moved, { capture: true, passive: true })
    window.addEventListener('resize', place)
    return () => {
      sizes.disconnect()
      window.removeEventListener('scroll', moved, { capture: true })
      window.removeEventListener('resize', place)
    }
  }, [align, side, gap, minRoom, matchWidth, maxHeight, zIndex])

  useLayoutEffect(() => {
    const panel = box.current
    if (!panel) return
    return addLayer({
      element: panel,
      onClose: () => latest.current.onClose(),
      isPopover: true,
      anchor: elementOf(latest.current.anchor),
      holdsFocus: takesFocus,
      opener,
    })
  }, [takesFocus, opener])

  return (
    <ThemedPortal>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it has a role, chosen by its user */}
      {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: every role that it can have takes a label */}
      <div
        ref={box}
        id={id}
        role={role}
        aria-label={label}
        tabIndex={-1}
        className={`kx-popover ${className}`}
        style={style}
        onClick={(event) => event.stopPropagation()}
        onKeyDown={role === 'menu' ? walkMenu : undefined}
      >
        {children}
      </div>
    </ThemedPortal>
  )
}

type Placement = Required<Pick<PopoverProps, 'align' | 'side' | 'gap' | 'matchWidth'>> &
  Pick<PopoverProps, 'minRoom' | 'maxHeight'>

/** Written straight to the element: a page that scrolls or grows must not render for it. */
function placeBeside(panel: HTMLElement, target: Element, placement: Placement) {
  const { align, side, gap, minRoom, matchWidth, maxHeight = Number.POSITIVE_INFINITY } = placement
  // Boxes are measured in the window's pixels, styles count in those of the zoomed page.
  const zoom = (panel as { currentCSSZoom?: number }).currentCSSZoom ?? 1
  const { style } = panel
  const [width, height] = [window.innerWidth / zoom, window.innerHeight / zoom]
  const measured = target.getBoundingClientRect()
  const at = {
    left: measured.left / zoom,
    right: measured.right / zoom,
    top: measured.top / zoom,
    bottom: measured.bottom / zoom,
  }
  if (matchWidth) style.minWidth = `${at.right - at.left}px`
  style.setProperty('--room', `${width - 2 * EDGE}px`)
  style.maxHeight = ''
  const [ownWidth, ownHeight] = [panel.offsetWidth, Math.min(panel.scrollHeight + 2, maxHeight)]

  if (side === 'right') {
    const isRoomy = at.right + gap + ownWidth <= width - EDGE || at.left < width - at.right
    style.left = `${isRoomy ? at.right + gap : at.left - gap - ownWidth}px`
    style.top = `${Math.max(EDGE, Math.min(at.top, height - EDGE - ownHeight))}px`
    style.maxHeight = `${Math.min(height - 2 * EDGE, maxHeight)}px`
    return
  }
  const below = height - at.bottom
  const needed = minRoom ?? ownHeight + gap + EDGE
  const isAbove = side === 'above' ? at.top >= needed || at.top > below : below < needed && at.top > below
  style.maxHeight = `${Math.min(Math.max(80, (isAbove ? at.top : below) - gap - EDGE - 2), maxHeight)}px`
  style.top = isAbove ? 'auto' : `${at.bottom + gap}px`
  style.bottom = isAbove ? `${height - at.top + gap}px` : 'auto'
  const wanted =
    align === 'start' ? at.left : align === 'end' ? at.right - ownWidth : (at.left + at.right - ownWidth) / 2
  style.left = `${Math.max(EDGE, Math.min(wanted, width - EDGE - ownWidth))}px`
  style.transformOrigin = isAbove ? 'bottom' : 'top'
}

function walkMenu(event: React.KeyboardEvent<HTMLElement>) {
  const items = focusableIn(event.currentTarget)
  const now = items.indexOf(document.activeElement as HTMLElement)
  const to = { ArrowDown: now + 1, ArrowUp: now < 0 ? -1 : now - 1, Home: 0, End: -1 }[event.key]
  if (to === undefined || !items.length) return
  event.preventDefault()
  items.at(to % items.length)?.focus()
}
