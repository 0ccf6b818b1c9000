/**
 * Runs `work` when the browser has nothing better to do, after `longest` milliseconds in any case. Returns the function
 * that takes it back. Safari has no idle time to offer.
 */
export function whenIdle(work: () => void, longest: number): () => void {
  if (!('requestIdleCallback' in window)) {
    const timer = setTimeout(work, longest / 10)
    return () => clearTimeout(timer)
  }
  const job = requestIdleCallback(work, { timeout: longest })
  return () => cancelIdleCallback(job)
}

/** Runs `work` right after the next frame, with the milliseconds that this frame took. Returns the function that takes it back. */
export function afterFrame(work: (took: number) => void): () => void {
  const { port1, port2 } = new MessageChannel()
  const frame = requestAnimationFrame(() => {
    const start = performance.now()
    port1.onmessage = () => {
      port1.close()
      work(performance.now() - start)
    }
    port2.postMessage(null)
  })
  return () => {
    cancelAnimationFrame(frame)
    port1.close()
  }
}
