import { useCallback, useState } from 'react'

/** As high as the mascot reaches from the window's lower edge. */
const CORNER_PX = 190

/** Whether the page leaves free the corner where the mascot and the support button stand. `pageEnd` marks its end. */
export function useFreeCorner() {
  const [isFree, setFree] = useState(false)
  const pageEnd = useCallback((element: HTMLDivElement) => {
    const observer = new IntersectionObserver((changes) => setFree(changes.at(-1)?.isIntersecting ?? false), {
      // All above the corner, however far the page has been scrolled.
      rootMargin: `1000000px 0px -${CORNER_PX}px`,
    })
    observer.observe(element)
    return () => observer.disconnect()
  }, [])
  return { isFree, pageEnd }
}
