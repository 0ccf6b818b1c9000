import useSWR from 'swr'
import { thenRefreshed } from '@/core/api/freshReads'
import { useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { mergedList } from '@/core/merged'
import { canDo } from '@/core/rights'
import './automationsContract'
import type { NotifyKey, NotifyPrefs } from './records'
import { writeAtOnce } from './writeAtOnce'

const PREFS = '/api/notify/prefs'
const TELEGRAM = '/api/me/telegram'

export const useNotifyPrefs = () => useRead(PREFS)
export const setNotifyPref = (key: NotifyKey, isOn: boolean) =>
  writeAtOnce(
    PREFS,
    (known: NotifyPrefs) => ({ ...known, [key]: isOn }),
    { thing: `alert:${key}` },
    () => sendJson('POST', PREFS, { [key]: isOn }),
  )

export const useTelegramStatus = (isWaiting = false) => useRead(TELEGRAM, { refreshInterval: isWaiting ? 3_000 : 0 })

/** Nothing while that is not known. */
export function useHasNotifyChannel(): boolean | undefined {
  const { data } = useTelegramStatus()
  return data && Boolean(data.chats || data.push_devices)
}

/** Only for those who may add a chat. Its key is no address: a refresh of the status must not make a new link. */
export const useTelegramLink = (isWanted: boolean) =>
  useSWR(isWanted && canDo('settings') ? 'telegram-link' : null, () => sendJson('POST', '/api/me/telegram/link'), {
    refreshInterval: 6 * 3_600_000,
    revalidateOnFocus: false,
    shouldRetryOnError: false,
  }).data

/** Replaces the list of chats; null disconnects them all. */
export const saveChatIds = (telegram_chat_id: string | null) =>
  thenRefreshed(sendJson('PATCH', TELEGRAM, { telegram_chat_id }), TELEGRAM, '/api/competitors/watch-list')

const idsIn = (text: string) => text.split(/[\s,;]+/).filter(Boolean)

async function writeOverLatest(opened: string, typed: string) {
  const now = (await readOnce(TELEGRAM)).telegram_chat_id ?? ''
  const whole = now === opened ? typed.trim() : mergedList(idsIn(opened), idsIn(typed), idsIn(now)).join(',')
  await saveChatIds(whole || null)
}

let saving: Promise<unknown> = Promise.resolve()
/** Whoever has joined through the bot since the list was read stays in it. */
export function changeChatIds(opened: string, typed: string) {
  const written = writeOverLatest(opened, typed)
  saving = written.catch(() => {})
  return written
}
/** Its press leaves the field in which chats have just been typed: they are to get it too. */
export const sendTestAlert = () => saving.then(() => sendJson('POST', '/api/notify/test'))
