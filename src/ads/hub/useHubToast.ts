/*
 * Holds the hub's one brief notice and wraps writes so that their outcome is told through it. A
 * new toast replaces the one before.
 */
import { useCallback } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { useBriefState } from '@/core/useBriefState'
import { adsErrorText } from '../adsRequests'
import type { Toast } from './tabs'

const SHOWN_MS = 3_500

export function useHubToast() {
  const [notice, setNotice] = useBriefState<{ text: string; bad: boolean } | null>(null, SHOWN_MS)
  // The function stays the same between renders as long as setNotice does, so effects that depend
  // on it, such as the job watcher's, do not rerun needlessly.
  const toast: Toast = useCallback((text, bad = false) => setNotice({ text, bad }), [setNotice])
  return { notice, toast }
}

/** A write whose failure the hub's toast tells, and its success too when there is a text for it. */
export function useToastedWrite(toast: Toast) {
  const { write, isBusy, error, forgetFailure } = useWrite()
  const run = <T>(work: () => Promise<T>, doneText?: string, onDone?: (answer: T) => unknown) =>
    write(
      async () => {
        // The failure is told and then thrown on, so that write records it too and the success
        // toast is skipped.
        const answer = await work().catch((problem) => {
          toast(adsErrorText(problem), true)
          throw problem
        })
        if (doneText) toast(doneText)
        return answer
      },
      { onDone },
    )
  return { run, isBusy, hasFailed: error !== null, forgetFailure }
}
