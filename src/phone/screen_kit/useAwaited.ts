import { useState } from 'react'

/** Counts what is still looked up for a list: sent before that, the list would lack it. */
export function useAwaited() {
  const [count, setCount] = useState(0)
  function awaiting(work: Promise<unknown>) {
    setCount((known) => known + 1)
    void work.finally(() => setCount((known) => known - 1))
  }
  return { isAwaiting: count > 0, awaiting }
}
