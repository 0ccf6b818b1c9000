import { type RefObject, useEffect, useRef } from 'react'

const BAR_HEIGHT = 14
/** With less of the table than this in the window, a bar for it would only be in the way. */
const LEAST_VISIBLE = 60

/** A second scrollbar at the window's edge, while the table's own one lies below it. */
export default function StickyHScroll({ scroller }: { scroller: RefObject<HTMLElement | null> }) {
  const bar = useRef<HTMLDivElement>(null)

  useEffect(() => {
    const [box, own] = [scroller.current, bar.current]
    const strip = own?.firstElementChild as HTMLElement | null
    if (!box || !own || !strip || typeof ResizeObserver === 'undefined') return

    const follow = (from: HTMLElement, to: HTMLElement) => {
      if (Math.abs(from.scrollLeft - to.scrollLeft) > 1) to.scrollLeft = from.scrollLeft
    }
    // All reading before all writing: this runs while the page scrolls.
    const place = () => {
      const { top, bottom, left } = box.getBoundingClientRect()
      const { scrollWidth, clientWidth } = box
      const edge = window.innerHeight
      const isNeeded = scrollWidth > clientWidth + 2 && top < edge - LEAST_VISIBLE && bottom > edge
      if (!isNeeded) {
        own.hidden = true
        return
      }
      const zoom = (document.documentElement as { currentCSSZoom?: number }).currentCSSZoom ?? 1
      own.style.left = `${left / zoom}px`
      own.style.width = `${clientWidth}px`
      strip.style.width = `${scrollWidth}px`
      if (own.hidden) {
        own.hidden = false
        own.scrollLeft = box.scrollLeft
      }
    }
    let frame = 0
    const replace = () => {
      frame ||= requestAnimationFrame(() => {
        frame = 0
        place()
      })
    }
    const handleScroll = (event: Event) => {
      if (event.target === box) follow(box, own)
      else if (event.target === own) follow(own, box)
      else replace()
    }
    const sizes = new ResizeObserver(replace)
    sizes.observe(box)
    if (box.firstElementChild) sizes.observe(box.firstElementChild)
    window.addEventListener('scroll', handleScroll, { capture: true, passive: true })
    window.addEventListener('resize', replace)
    return () => {
      cancelAnimationFrame(frame)
      sizes.disconnect()
      window.removeEventListener('scroll', handleScroll, { capture: true })
      window.removeEventListener('resize', replace)
    }
  }, [scroller])

  return (
    <div ref={bar} className="kx-sticky-hscroll" style={{ height: BAR_HEIGHT }} aria-hidden="true" hidden>
      <div />
    </div>
  )
}
