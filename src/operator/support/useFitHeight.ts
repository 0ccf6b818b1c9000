import { useLayoutEffect, useRef, useState } from 'react'

const LEAST_HEIGHT = 420

/** The height at which an element ends `margin` above the bottom of what can be seen, also on a zoomed page. */
export function useFitHeight(margin = 16) {
  const ref = useRef<HTMLDivElement>(null)
  const [height, setHeight] = useState<number>()
  useLayoutEffect(() => {
    function measure() {
      if (!ref.current) return
      const box = ref.current.getBoundingClientRect()
      const scale = ref.current.offsetHeight ? box.height / ref.current.offsetHeight : 1
      const room = (window.visualViewport?.height ?? window.innerHeight) - box.top - window.scrollY - margin
      setHeight(Math.max(LEAST_HEIGHT, Math.floor(room / scale)))
    }
    measure()
    const listening = new AbortController()
    for (const target of [window, window.visualViewport])
      target?.addEventListener('resize', measure, { signal: listening.signal })
    return () => listening.abort()
  }, [margin])
  return { ref, height }
}
