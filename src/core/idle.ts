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
