import { useLayoutEffect, useRef } from 'react'

const BATCH = 10

/** Returns the function that takes it back. Safari has no idle time to offer. */
function whenIdle(work: () => void): () => void {
  if (!('requestIdleCallback' in window)) {
    const timer = setTimeout(work, 50)
    return () => clearTimeout(timer)
  }
  const job = requestIdleCallback(work)
  return () => cancelIdleCallback(job)
}

/**
 * New rows outside the window are left out of layout at first, which keeps typing and the first paint fast. They follow
 * a few at a time while nothing else happens, so that scrolling finds them ready.
 */
export function useDrawnWhenIdle(rows: readonly unknown[]) {
  const body = useRef<HTMLTableSectionElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: other rows are other elements
  useLayoutEffect(() => {
    let cancel = whenIdle(draw)
    function draw() {
      const waiting = [...(body.current?.querySelectorAll('tr:not([data-drawn])') ?? [])]
      for (const row of waiting.slice(0, BATCH)) row.setAttribute('data-drawn', '')
      if (waiting.length > BATCH) cancel = whenIdle(draw)
    }
    return () => cancel()
  }, [rows])
  return body
}
