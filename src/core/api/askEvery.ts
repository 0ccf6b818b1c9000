/**
 * Asks again and again until the returned function is called, but never while an answer is on its way: the cache drops
 * one that a later request has overtaken, so on a slow network none would ever count.
 */
export function askEvery(ms: number, ask: () => unknown): () => void {
  let isAsking = false
  const timer = setInterval(async () => {
    if (isAsking) return
    isAsking = true
    try {
      await ask()
    } finally {
      isAsking = false
    }
  }, ms)
  return () => clearInterval(timer)
}
