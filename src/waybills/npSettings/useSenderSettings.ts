import { useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { whileBusy } from '@/core/events'
import { useUnsaved } from '@/core/unsaved'
import type { NpSenderSettings } from '../npSender'
import { readSettings, saveSettings, useStoredSettings } from './senderData'

/** What follows from the settings, as the list of addresses, follows from them as they are when it is saved. */
type Change = Partial<NpSenderSettings> | ((now: NpSenderSettings) => Partial<NpSenderSettings>)

function withChanges(settings: NpSenderSettings | null, changes: readonly Change[]): NpSenderSettings {
  const now = { ...settings }
  for (const change of changes) Object.assign(now, typeof change === 'function' ? change(now) : change)
  return now
}

/**
 * One ФОП's settings. Every choice is saved when it is made; the saves go one after another, each with all the choices
 * before it, also those whose own save has failed (a branch is never stored without its town), and over the settings as
 * they are by then: what a colleague has chosen since stays.
 */
export function useSenderSettings(shopId: number | undefined) {
  const read = useStoredSettings(shopId)
  const unsaved = useRef<readonly Change[]>([])
  const queue = useRef(Promise.resolve())
  const [chosen, setChosen] = useState<readonly Change[]>([])
  const [isSaving, setSaving] = useState(false)
  const [problem, setProblem] = useState('')
  useUnsaved(() => unsaved.current.length > 0)

  function choose(changes: readonly Change[]) {
    unsaved.current = changes
    setChosen(changes)
  }

  async function send() {
    const sent = unsaved.current
    if (sent.length === 0) return
    setSaving(true)
    try {
      await saveSettings(shopId, withChanges(await readSettings(shopId), sent))
      choose(unsaved.current.filter((change) => !sent.includes(change)))
      setProblem('')
    } catch (failure) {
      setProblem(errorText(failure, 'помилка'))
    }
    setSaving(false)
  }
  function sendNext() {
    queue.current = queue.current.then(() => whileBusy(send()))
    return queue.current
  }

  const settings: NpSenderSettings | undefined = read.data && withChanges(read.data, chosen)
  return {
    /** As chosen, what is not saved yet included; none until they have been read. */
    settings,
    loadError: read.data ? undefined : read.error,
    reload: () => read.mutate(),
    isSaving,
    /** Why the last choice was not saved. */
    problem,
    save: (change: Change) => {
      choose([...unsaved.current, change])
      void sendNext()
    },
    /** Answers whether everything is saved; what has failed before is tried once more. */
    finish: async () => {
      await (isSaving ? queue.current : sendNext())
      return unsaved.current.length === 0
    },
  }
}
export type SaveSender = ReturnType<typeof useSenderSettings>['save']
