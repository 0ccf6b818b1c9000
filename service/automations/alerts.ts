import type { NotifyKey } from '@/automations/records'
import { mayHear, mayUseShop, type NewsTopic } from '@/core/access'
import { type AccountFacts, isBlocked } from '../core/accounts'
import { accountOf, commonBeside, type Store } from '../core/facts'
import { sendOut } from '../core/outbox'
import { playsIn } from '../core/played'

/** A chat of Telegram hears what its person may see, and goes with them. */
export interface AlertChat {
  id: string
  /** None for one from before this was kept: it hears all, until the owner says whose it is. */
  user?: number
  /** As Telegram calls it. */
  name?: string
  /** It has been told that the owner is asked whose it is. */
  is_asked?: boolean
}
interface AlertSettingsFacts {
  id: 1
  chats?: AlertChat[]
  /** What older versions kept in place of `chats`. */
  chat_ids?: string[]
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
  store.alertSettings.get(1) ?? { id: 1, prefs: {}, told_until: null }

export function alertChats(store: Store): AlertChat[] {
  const { chat_ids = [], chats = chat_ids.map((id): AlertChat => ({ id })) } = alertSettings(store)
  return chats.filter(({ user }) => user === undefined || commonBeside(store).account.get(user))
}
export const isTelegramConnected = (store: Store) => alertChats(store).length > 0
/** A phone that was signed out from elsewhere must not go on getting the buyers' names and messages. */
export const pushPhones = (store: Store): PushDeviceFacts[] =>
  store.pushDevice.all().filter(({ session }) => !session || commonBeside(store).session.get(session))
export const hasAlertChannel = (store: Store) => isTelegramConnected(store) || pushPhones(store).length > 0
export const isAlertOn = (store: Store, key: NotifyKey) => alertSettings(store).prefs[key] !== false

/** The first chat is not told what was due before it joined. */
export function saveChats(store: Store, chats: AlertChat[], at: string) {
  const { chat_ids: _, ...settings } = alertSettings(store)
  const told_until = hasAlertChannel(store) ? settings.told_until : at
  store.alertSettings.put({ ...settings, chats, told_until })
}

/** Its text begins with the name of its ФОП; with that of the first one when it concerns them all. */
export interface Alert extends NewsTopic {
  /** What this person may know of it; empty where that is nothing. */
  text: string | ((user: AccountFacts) => string)
  /** What a tap on the push opens. */
  opens?: PushTarget
}
type PushTarget =
  { type: 'order'; order_id: number } | { type: 'chat'; thread_id: number } | { type: 'task'; task_id: number }

/** This person, if it may concern them; nobody once they have left the team. */
export function hearerOf(store: Store, userId: number, topic: NewsTopic): AccountFacts | undefined {
  const common = commonBeside(store)
  const user = common.account.get(userId)
  if (!user || isBlocked(common, user.id) || isBlocked(common, user.owner)) return undefined
  return mayHear(user, topic) ? user : undefined
}

function heardText(store: Store, userId: number, { text, ...topic }: Alert): string | undefined {
  const user = hearerOf(store, userId, topic)
  if (!user) return undefined
  const said = typeof text === 'string' ? text : text(user)
  if (!said) return undefined
  const seen = store.shop.all().filter(({ id }) => mayUseShop(user, id))
  const shop = store.shop.get(topic.shop_id ?? Math.min(...seen.map(({ id }) => id)))
  return shop ? `[${shop.name}] ${said}` : said
}

/** The played Telegram knows no chat whose id has "000" in it. */
export const isChatReachable = (chatId: string) => !chatId.includes('000')

export const writeToChat = (store: Store, to: string, text: string, at: string) =>
  sendOut(commonBeside(store), new Date(at), { kind: 'telegram', subject: 'Telegram', to, text })

/** The chats that are to hear it, with what each is told. */
export const telegramLetters = (store: Store, alert: Alert) =>
  alertChats(store).flatMap(({ id, user = accountOf(store) }) => {
    const text = heardText(store, user, alert)
    return text ? { to: id, text } : []
  })

/** Gives the number of chats that it has reached. */
export function sendTelegram(store: Store, alert: Alert, at: string): number {
  const reached = telegramLetters(store, alert).filter(({ to }) => isChatReachable(to))
  for (const { to, text } of reached) writeToChat(store, to, text, at)
  return reached.length
}

/** The one way of a push; it can be read at /outbox. Gives the number of phones that it has reached. */
export function sendPush(store: Store, alert: Alert, at: string, phones = pushPhones(store)): number {
  const common = commonBeside(store)
  const data = alert.opens ? ` ${JSON.stringify({ ...alert.opens, shop_id: alert.shop_id })}` : ''
  let reached = 0
  for (const phone of phones) {
    const text = heardText(store, phone.user, alert)
    if (!text || playsIn('refused', phone.id)) continue
    const to = `${common.account.get(phone.user)?.email} (${phone.platform})`
    sendOut(common, new Date(at), { kind: 'push', subject: 'Пуш', to, text: text + data })
    reached++
  }
  return reached
}

export const alertSeller = (store: Store, alert: Alert, at: string): number =>
  sendTelegram(store, alert, at) + sendPush(store, alert, at)
