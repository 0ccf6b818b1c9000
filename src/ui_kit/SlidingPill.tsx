import { useLayoutEffect, useRef } from 'react'
import { prefersStillness, springTiming } from './movement'

const SPRING = { stiffness: 480, damping: 36, mass: 1 }

/**
 * The filled pill that marks one of the controls beside it and slides to the next one.
 * It stands first in a positioned row and lies under the neighbour with `data-pill` equal to `at`.
 */
export function SlidingPill({ at }: { at: string | null }) {
  const pill = useRef<HTMLSpanElement>(null)

  useLayoutEffect(() => {
    const own = pill.current
    const row = own?.parentElement
    if (!own || !row) return
    const place = () => {
      const marked = [...row.children].find((child) => child instanceof HTMLElement && child.dataset.pill === at)
      if (!(marked instanceof HTMLElement) || !marked.offsetWidth) {
        own.removeAttribute('data-placed')
        return
      }
      own.style.width = `${marked.offsetWidth}px`
      own.style.height = `${marked.offsetHeight}px`
      own.style.transform = `translate(${marked.offsetLeft}px, ${marked.offsetTop}px)`
      if (own.dataset.placed !== undefined) return
      own.setAttribute('data-placed', '')
      // The first place is taken without a glide: the pill has not come from anywhere.
      own.style.transition = 'none'
      requestAnimationFrame(() => {
        const { duration, easing } = springTiming(SPRING)
        own.style.transition = prefersStillness()
          ? 'none'
          : `transform ${duration}ms ${easing}, width ${duration}ms ${easing}`
      })
    }
    const observer = new ResizeObserver(place)
    for (const element of [row, ...row.children]) if (element !== own) observer.observe(element)
    place()
    return () => observer.disconnect()
  }, [at])

  return <span ref={pill} className="kx-pill-mark" aria-hidden="true" />
}
