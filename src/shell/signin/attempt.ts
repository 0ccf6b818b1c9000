import { useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'

/** One request of a form at a time. An answer that comes after the person has moved on changes nothing. */
export function useAttempt() {
  const [error, setError] = useState('')
  const [isBusy, setBusy] = useState(false)
  const turn = useRef(0)

  /** Ends what is under way, with the text to show. */
  function fail(text: string) {
    turn.current++
    setError(text)
    setBusy(false)
  }
  const clear = () => fail('')
  /** `work` gives back what is to happen once it has succeeded. */
  async function run(work: () => Promise<() => unknown>) {
    clear()
    const own = turn.current
    const isCurrent = () => turn.current === own
    setBusy(true)
    try {
      const finish = await work()
      if (isCurrent()) finish()
    } catch (problem) {
      if (isCurrent()) setError(errorText(problem))
    } finally {
      if (isCurrent()) setBusy(false)
    }
  }
  return { error, isBusy, fail, clear, run }
}
export type Attempt = ReturnType<typeof useAttempt>
