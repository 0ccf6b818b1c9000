import { useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { whileBusy } from '@/core/events'
import type { NpSenderSettings } from '../npSender'
import { saveSettings, useStoredSettings } from './senderData'

/**
 * One ФОП's settings. Every choice is saved when it is made; the saves go one after another, each with all that was
 * accepted before it, so that a quick second choice never drops the first.
 */
export function useSenderSettings(shopId: number | undefined) {
  const read = useStoredSettings(shopId)
  const accepted = useRef<NpSenderSettings>(undefined)
  const queue = useRef(Promise.resolve())
  const [pending, setPending] = useState<readonly Partial<NpSenderSettings>[]>([])
  const [problem, setProblem] = useState('')

  async function send(change: Partial<NpSenderSettings>) {
    const merged = { ...(accepted.current ?? read.data), ...change }
    try {
      await saveSettings(shopId, merged)
      accepted.current = merged
      setProblem('')
    } catch (failure) {
      setProblem(errorText(failure, 'помилка'))
    }
    setPending((waiting) => waiting.filter((one) => one !== change))
  }

  const settings: NpSenderSettings | undefined = read.data && Object.assign({}, read.data, ...pending)
  return {
    /** As chosen, what is still being saved included; none until they have been read. */
    settings,
    loadError: read.data ? undefined : read.error,
    reload: () => void read.mutate(),
    isSaving: pending.length > 0,
    /** Why the last choice was not saved. */
    problem,
    save: (change: Partial<NpSenderSettings>) => {
      setPending((waiting) => [...waiting, change])
      queue.current = queue.current.then(() => whileBusy(send(change)))
    },
  }
}
export type SaveSender = ReturnType<typeof useSenderSettings>['save']
