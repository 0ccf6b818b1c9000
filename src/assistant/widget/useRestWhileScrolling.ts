import { type RefObject, useEffect } from 'react'

/** The mascot floats without end; it holds still as long as something scrolls, and a moment longer. */
export function useRestWhileScrolling(dock: RefObject<HTMLDivElement | null>) {
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    function rest() {
      if (!timer) dock.current?.toggleAttribute('data-resting', true)
      clearTimeout(timer)
      timer = setTimeout(() => {
        timer = undefined
        dock.current?.removeAttribute('data-resting')
      }, 300)
    }
    // Lists and tables scroll by themselves too.
    const options = { capture: true, passive: true }
    addEventListener('scroll', rest, options)
    return () => {
      clearTimeout(timer)
      removeEventListener('scroll', rest, options)
    }
  }, [dock])
}
