import { startTransition, useEffect, useState } from 'react'

/** What a row takes at least. */
export const ROW_HEIGHT = 49
/** As many as the window can hold; the head of the screen leaves room for fewer. */
const firstCount = () => Math.ceil(window.innerHeight / ROW_HEIGHT)
const STEP = 20
/** Long enough for the next key press of somebody who searches. */
const REST_MS = 600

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
 * when nothing else happens, or when somebody scrolls. So typing never waits for rows that nobody sees, and scrolling
 * finds them ready.
 */
export function useGrowingCount(total: number, query: string): number {
  const [first] = useState(firstCount)
  const [drawn, setDrawn] = useState({ query, count: first })
  const count = drawn.query === query ? drawn.count : first
  const isWhole = count >= total

  useEffect(() => {
    if (isWhole) return
    const grow = () => startTransition(() => setDrawn({ query, count: count + STEP }))
    let cancel = () => clearTimeout(timer)
    const rest = () => {
      cancel = whenIdle(grow)
    }
    const timer = setTimeout(rest, count === first ? REST_MS : 0)
    window.addEventListener('scroll', grow, { once: true, passive: true })
    return () => {
      cancel()
      window.removeEventListener('scroll', grow)
    }
  }, [query, count, first, isWhole])

  return Math.min(count, total)
}
