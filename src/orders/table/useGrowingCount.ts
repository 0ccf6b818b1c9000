import { startTransition, useEffect, useState } from 'react'

/** As in the style sheet. */
export const ROW_HEIGHT = 49
/** As many as the window can hold; the head of the screen leaves room for fewer. */
const firstCount = () => Math.ceil(window.innerHeight / ROW_HEIGHT)
const STEP = 10
/** Long enough for the next key press of somebody who searches. */
const REST_MS = 400

/** Returns the function that takes it back. Safari has no idle time to offer. */
function whenIdle(work: () => void): () => void {
  if (!('requestIdleCallback' in window)) {
    const timer = setTimeout(work, 30)
    return () => clearTimeout(timer)
  }
  const job = requestIdleCallback(work)
  return () => cancelIdleCallback(job)
}

/**
 * How many rows of a long page to draw. Another query shows its first ones at once; the others follow a few at a time
 * when nothing else happens, or when somebody scrolls. So nobody waits for rows that he doesn't see, and scrolling finds
 * them ready.
 */
export function useGrowingCount(total: number, query: string, isPaused: boolean): number {
  const [drawn, setDrawn] = useState(() => ({ query, count: firstCount(), wait: 0 }))
  if (drawn.query !== query) setDrawn({ query, count: firstCount(), wait: REST_MS })
  const { count, wait } = drawn
  const isDone = isPaused || count >= total

  useEffect(() => {
    if (isDone) return
    const grow = () => startTransition(() => setDrawn({ query, count: count + STEP, wait: 0 }))
    let cancel = () => clearTimeout(timer)
    const rest = () => {
      cancel = whenIdle(grow)
    }
    const timer = setTimeout(rest, wait)
    window.addEventListener('scroll', grow, { once: true, passive: true })
    return () => {
      cancel()
      window.removeEventListener('scroll', grow)
    }
  }, [query, count, wait, isDone])

  return Math.min(count, total)
}
