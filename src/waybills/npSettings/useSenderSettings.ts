import { useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { whileBusy } from '@/core/events'
import type { NpSenderSettings } from '../npSender'
import { readSettings, saveSettings, useStoredSettings } from './senderData'

/**
 * One ФОП's settings. Every choice is saved when it is made; the saves go one after another, each over the settings
 * as they are then, so that a quick second choice never drops the first.
 */
export function useSenderSettings(shopId: number | undefined) {
  const read = useStoredSettings(shopId)
  const queue = useRef(Promise.resolve())
  const [pending, setPending] = useState<readonly Partial<NpSenderSettings>[]>([])
  const [problem, setProblem] = useState('')

  async function send(change: Partial<NpSenderSettings>) {
    try {
      // The whole record goes: what a colleague has chosen since must go along.
      await saveSettings(shopId, { ...(await readSettings(shopId)), ...change })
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
