import { useCallback, useEffect, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { adsErrorText } from '../adsRequests'
import type { Toast } from './tabs'

const SHOWN_MS = 3_500

export function useHubToast() {
  const [notice, setNotice] = useState<{ text: string; bad: boolean } | null>(null)
  useEffect(() => {
    if (!notice) return
    const timer = setTimeout(() => setNotice(null), SHOWN_MS)
    return () => clearTimeout(timer)
  }, [notice])
  const toast: Toast = useCallback((text, bad = false) => setNotice({ text, bad }), [])
  return { notice, toast }
}

/** A write whose failure the hub's toast tells, and its success too when there is a text for it. */
export function useToastedWrite(toast: Toast) {
  const { write, isBusy } = useWrite()
  const run = (work: () => Promise<unknown>, doneText?: string) =>
    write(async () => {
      await work().catch((problem) => {
        toast(adsErrorText(problem), true)
        throw problem
      })
      if (doneText) toast(doneText)
    })
  return { run, isBusy }
}
