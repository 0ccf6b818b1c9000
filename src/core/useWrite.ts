import { useState } from 'react'

interface Options {
  /** What succeeded takes its button away. Until then a second press must not do it again. */
  staysBusy?: boolean
}

/** What a button or a form writes: whether it is on its way, and how the last attempt failed. */
export function useWrite({ staysBusy = false }: Options = {}) {
  const [isBusy, setBusy] = useState(false)
  const [failure, setFailure] = useState<Error>()

  /** True when it succeeded. */
  async function write(work: () => Promise<unknown>): Promise<boolean> {
    setBusy(true)
    setFailure(undefined)
    try {
      await work()
    } catch (problem) {
      setFailure(problem instanceof Error ? problem : new Error(String(problem)))
      setBusy(false)
      return false
    }
    if (!staysBusy) setBusy(false)
    return true
  }
  return { isBusy, failure, write, forgetFailure: () => setFailure(undefined) }
}
