import useSWR from 'swr'
import { at } from '@/core/api/contract'
import { turnedIn } from '@/core/api/freshReads'
import { knownToUser } from '@/core/api/ownEdits'
import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { recordAt } from '@/core/api/sharedRecord'
import { untilWritten, writeRecord } from '@/core/api/writeRecord'
import { HOUR } from '@/core/durations'
import { mergedList } from '@/core/merged'
import { canDo } from '@/core/rights'
import { storedUser } from '@/core/session'
import './automationsContract'
import type { NotifyKey, TelegramChatRecord } from './records'

const PREFS = '/api/notify/prefs'
const TELEGRAM = '/api/me/telegram'

export const useNotifyPrefs = () => useRead(PREFS)
export const alertKey = (key: NotifyKey) => `alert:${key}`
export const setNotifyPref = (key: NotifyKey, isOn: boolean) =>
  turnedIn(PREFS, (prefs) => ({ ...prefs, [key]: isOn }), sendJson('POST', PREFS, { [key]: isOn }))

export const useTelegramStatus = (isWaiting = false) => useRead(TELEGRAM, { refreshInterval: isWaiting ? 3_000 : 0 })

/** Nothing while that is not known. */
export function useHasNotifyChannel(): boolean | undefined {
  const { data } = useTelegramStatus()
  return data && Boolean(data.chats || data.push_devices)
}

/** Only for those who may add a chat. Its key is no address: a refresh of the status must not make a new link. */
export const useTelegramLink = (isWanted: boolean) =>
  useSWR(isWanted && canDo('settings') ? 'telegram-link' : null, () => sendJson('POST', '/api/me/telegram/link'), {
    refreshInterval: 6 * HOUR,
    revalidateOnFocus: false,
    shouldRetryOnError: false,
  }).data

const idsIn = (text: string | null) => (text ?? '').split(/[\s,;]+/).filter(Boolean)
const chats = recordAt(
  TELEGRAM,
  ({ telegram_chat_id }) => ({ ids: idsIn(telegram_chat_id) }),
  '/api/competitors/watch-list',
)
const sendChats = (text: string) => sendJson('PATCH', TELEGRAM, { telegram_chat_id: text || null })

export const disconnectChats = () =>
  writeRecord(chats, { send: () => sendChats(''), isDone: ({ ids }) => ids.length === 0 })
/** Whoever has joined through the bot since the list was read stays in it. */
export const changeChatIds = (opened: string, typed: string) =>
  writeRecord(chats, {
    make(now) {
      const known = knownToUser(chats.key, { ids: idsIn(opened) }, now)
      return { ids: mergedList(known.ids, idsIn(typed), now.ids) }
    },
    send: ({ ids }) => sendChats(ids.join() === idsIn(typed).join() ? typed.trim() : ids.join()),
  })
const idsBut = (all: string, id: string) =>
  idsIn(all)
    .filter((one) => one !== id)
    .join()
export const disconnectChat = (all: string, id: string) => changeChatIds(all, idsBut(all, id))
/** What had been disconnected by mistake. It would be the chat of who connects it, and hear what he may see. */
export async function connectChatAgain(all: string, { id, user }: TelegramChatRecord) {
  await changeChatIds(idsBut(all, id), all)
  if (user && user !== storedUser()?.id) await setChatPerson(id, user)
}
export const setChatPerson = (id: string, user: number) =>
  turnedIn(
    TELEGRAM,
    (status) => ({ ...status, connected: status.connected.map((chat) => (chat.id === id ? { ...chat, user } : chat)) }),
    sendJson('PATCH', at('/api/me/telegram/chats/:id', { id }), { user }),
  )
/** Its press leaves the field in which chats have just been typed: they are to get it too. */
export const sendTestAlert = () => untilWritten(TELEGRAM).then(() => sendJson('POST', '/api/notify/test'))
