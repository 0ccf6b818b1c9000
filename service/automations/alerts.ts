import type { NotifyKey } from '@/automations/records'
import { hasRight, hiddenFieldsOf, mayUseShop } from '@/core/access'
import { type AccountFacts, isBlocked } from '../core/accounts'
import { commonBeside, type Store } from '../core/facts'
import { sendOut } from '../core/outbox'
import { playsIn } from '../core/played'

interface AlertSettingsFacts {
  id: 1
  chat_ids: string[]
  /** A switch that nobody has touched is on. */
  prefs: Partial<Record<NotifyKey, boolean>>
  /** The messages of the day whose hour came before this moment have been sent. */
  told_until: string | null
}
interface PushDeviceFacts {
  id: string
  /** Who has signed in on it last: the owner, or a member. */
  user: number
  /** The session that it was registered in, and ends with. Older ones don't know theirs. */
  session?: string
  platform: string
}
declare module '../core/facts' {
  interface Facts {
    alertSettings: AlertSettingsFacts
    /** A phone that takes pushes, by its token. */
    pushDevice: PushDeviceFacts
  }
}

export const alertSettings = (store: Store): AlertSettingsFacts =>
  store.alertSettings.get(1) ?? { id: 1, chat_ids: [], prefs: {}, told_until: null }

export const isTelegramConnected = (store: Store) => alertSettings(store).chat_ids.length > 0
/** A phone that was signed out from elsewhere must not go on getting the buyers' names and messages. */
export const pushPhones = (store: Store): PushDeviceFacts[] =>
  store.pushDevice.all().filter(({ session }) => !session || commonBeside(store).session.get(session))
export const hasAlertChannel = (store: Store) => isTelegramConnected(store) || pushPhones(store).length > 0
export const isAlertOn = (store: Store, key: NotifyKey) => alertSettings(store).prefs[key] !== false

/** The first chat is not told what was due before it joined. */
export function saveChats(store: Store, chatIds: readonly string[], at: string) {
  const settings = alertSettings(store)
  const told_until = hasAlertChannel(store) ? settings.told_until : at
  store.alertSettings.put({ ...settings, chat_ids: [...new Set(chatIds)], told_until })
}

export interface Alert {
  text: string
  /** Whose name it begins with; that of the first shop when it concerns them all. */
  shop_id?: number
  /** What a tap on the push opens. Members get only pushes that have it, and only of their own sections. */
  opens?: PushTarget
  /** Which of them, where their rights and ФОПи don't tell. */
  isFor?: (user: AccountFacts) => boolean
  /** For a member from whom the orders' sums are hidden. */
  textWithoutSums?: string
  /** A test, which whoever asked for it gets. */
  isAskedFor?: boolean
}
type PushTarget =
  { type: 'order'; order_id: number } | { type: 'chat'; thread_id: number } | { type: 'task'; task_id: number }
const PUSH_SECTIONS = { order: 'orders', chat: 'chats', task: 'tasks' } as const

function mayHear(user: AccountFacts, { opens, shop_id, isFor = () => true }: Alert): boolean {
  if (!opens) return !user.is_sub
  return (
    hasRight(user, PUSH_SECTIONS[opens.type]) && (shop_id === undefined || mayUseShop(user, shop_id)) && isFor(user)
  )
}

function alertText(store: Store, { text, shop_id }: Alert) {
  const shop = store.shop.get(shop_id ?? Math.min(...store.shop.all().map(({ id }) => id)))
  return shop ? `[${shop.name}] ${text}` : text
}

/** The played Telegram knows no chat whose id has "000" in it. */
export const isChatReachable = (chatId: string) => !chatId.includes('000')

export const writeToChat = (store: Store, to: string, text: string, at: string) =>
  sendOut(commonBeside(store), new Date(at), { kind: 'telegram', subject: 'Telegram', to, text })

/** Gives the number of chats that it has reached. */
export function sendTelegram(store: Store, alert: Alert, at: string): number {
  const reached = alertSettings(store).chat_ids.filter(isChatReachable)
  for (const chat of reached) writeToChat(store, chat, alertText(store, alert), at)
  return reached.length
}

/** The one way of a push; it can be read at /outbox. Gives the number of phones that it has reached. */
export function sendPush(store: Store, alert: Alert, at: string, phones = pushPhones(store)): number {
  const common = commonBeside(store)
  const data = alert.opens ? ` ${JSON.stringify({ ...alert.opens, shop_id: alert.shop_id })}` : ''
  let reached = 0
  for (const phone of phones) {
    const user = common.account.get(phone.user)
    if (!user || playsIn('refused', phone.id) || !(alert.isAskedFor || mayHear(user, alert))) continue
    if (isBlocked(common, user.id) || isBlocked(common, user.owner)) continue
    const words = (hiddenFieldsOf(user).has('revenue') && alert.textWithoutSums) || alert.text
    const text = alertText(store, { ...alert, text: words }) + data
    sendOut(common, new Date(at), { kind: 'push', subject: 'Пуш', to: `${user.email} (${phone.platform})`, text })
    reached++
  }
  return reached
}

export const alertSeller = (store: Store, alert: Alert, at: string): number =>
  sendTelegram(store, alert, at) + sendPush(store, alert, at)
