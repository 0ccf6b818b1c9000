import { useRef, useState } from 'react'
import { errorText, ofShop, refreshKeys, sendJson, setRead, shopKey, useRead } from '@/core/api'
import { whileBusy } from '@/core/events'
import type { NpSenderSettings } from '../npSender'
import { npSettingsAddress } from '../waybillData'

const SETTINGS = '/api/np/settings'

/**
 * One ФОП's settings. Every choice is saved when it is made; the saves go one after another, each with all that was
 * accepted before it, so that a quick second choice never drops the first.
 */
export function useSenderSettings(shopId: number | undefined) {
  const read = useRead<NpSenderSettings>(SETTINGS, { shopId, revalidateOnFocus: false, revalidateOnReconnect: false })
  const accepted = useRef<NpSenderSettings>(undefined)
  const queue = useRef(Promise.resolve())
  const [pending, setPending] = useState<readonly Partial<NpSenderSettings>[]>([])
  const [problem, setProblem] = useState('')

  async function send(change: Partial<NpSenderSettings>) {
    const merged = { ...(accepted.current ?? read.data), ...change }
    try {
      await sendJson('POST', SETTINGS, merged, { headers: ofShop(shopId) })
      accepted.current = merged
      setProblem('')
      await setRead(shopKey(SETTINGS, shopId), merged)
      if (shopId) await setRead(npSettingsAddress(shopId), merged)
      // The shop's own record says whether it has a sender, and second cabinets use it too.
      void refreshKeys(`${SETTINGS}?`, '/api/shops')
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
