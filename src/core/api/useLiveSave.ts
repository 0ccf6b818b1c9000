import { useRef, useState } from 'react'
import { errorText, type Otherwise } from './failures'

/**
 * For choices that are saved as they are made: they are never locked, so several saves may be on their way. Only the
 * failure of the last one shows, and takes its choice back.
 */
export function useLiveSave(otherwise?: Otherwise) {
  const [running, setRunning] = useState(0)
  const [error, setError] = useState<string | null>(null)
  const latest = useRef(0)

  const run = async (work: () => Promise<unknown>, takeBack?: () => void) => {
    const turn = ++latest.current
    setRunning((count) => count + 1)
    setError(null)
    try {
      await work()
    } catch (problem) {
      if (turn !== latest.current) return
      takeBack?.()
      setError(errorText(problem, otherwise))
    } finally {
      setRunning((count) => count - 1)
    }
  }
  return { isRunning: running > 0, error, run }
}

/** Such a choice with its value: what was saved last comes back when the server refuses. */
export function useLiveValue<T>(stored: T, save: (value: T) => Promise<unknown>, otherwise?: Otherwise) {
  const [value, setValue] = useState(stored)
  const saved = useRef(stored)
  const { run, ...state } = useLiveSave(otherwise)
  const choose = (next: T) => {
    setValue(next)
    void run(
      async () => {
        await save(next)
        saved.current = next
      },
      () => setValue(saved.current),
    )
  }
  return { ...state, value, choose }
}
