import type { ChatAttachmentRecord } from '@/conversations/attachments'
import { type ChatReaction, fileChannelOf, threadChannelLabel } from '@/conversations/chat'
import { ACCESS_LOST } from '@/conversations/instagram'
import { fullName, normalizePhoneUa } from '@/core/format'
import { DAY, later } from '../core/days'
import { emit } from '../core/events'
import type { Store } from '../core/facts'
import { playsIn } from '../core/played'
import { refuse } from '../core/route'
import type { NewOrder, OrderFacts } from '../orders/orderFacts'
import { tellingShop } from '../shops/cabinets'
import { endedKeyText } from '../shops/endedKeys'
import type { ShopFacts } from '../shops/shopFacts'
import { gatewayId, noteGatewayEvent } from './messengerFacts'

/** One conversation with one buyer on one channel. */
export interface ChatThreadFacts {
  id: number
  shop_id: number
  marketplace: string
  external_id: string
  customer_name: string
  /** "+380…", or empty: the buyer's card finds its conversations by it. */
  customer_phone: string
  /** The key of the order that it is about. */
  order: number | null
  product_sku: string | null
  subject: string | null
  preview: string | null
  updated_at: string
  /** When the buyer wrote last. */
  heard_at: string | null
  unread_count: number
  /** What the AI made of the unread messages; a new one takes it away. */
  triage: { urgency: 'high' | 'normal'; intent: string } | null
  tags: string[]
}
export interface ChatMessageFacts {
  id: number
  thread: number
  direction: 'in' | 'out'
  text: string
  sent_at: string
  attachments: ChatAttachmentRecord[]
  edited?: boolean
  is_deleted?: boolean
  reaction?: ChatReaction
}

declare module '../core/facts' {
  interface Facts {
    chatThread: ChatThreadFacts
    chatMessage: ChatMessageFacts
  }
}
declare module '../core/events' {
  interface Events {
    /** A buyer has written; `isFirst` when the conversation begins with it. */
    'chat.message': { thread: ChatThreadFacts; message: ChatMessageFacts; isFirst: boolean }
    /** A person has replied to him. */
    'chat.answered': { thread: ChatThreadFacts }
  }
}

/** Oldest first. */
export const messagesOf = (store: Store, thread: number) =>
  store.chatMessage.where('thread', thread).toSorted((one, other) => one.id - other.id)

export function forgetThreads(store: Store, threads: readonly ChatThreadFacts[]) {
  for (const thread of threads) {
    for (const { id } of store.chatMessage.where('thread', thread.id)) store.chatMessage.remove(id)
    store.chatThread.remove(thread.id)
  }
}

export const newestFirst = (threads: readonly ChatThreadFacts[]) =>
  threads.toSorted((one, other) => other.updated_at.localeCompare(one.updated_at) || other.id - one.id)

type NewThread = Pick<ChatThreadFacts, 'shop_id' | 'marketplace' | 'customer_name'> & Partial<ChatThreadFacts>

/** `idPrefix` tells the kinds of a channel apart: "vn:" for a Viber number, "ttc:" for a TikTok comment. */
export function openThread(store: Store, known: NewThread, at: string, idPrefix = ''): ChatThreadFacts {
  const id = store.chatThread.nextId()
  return store.chatThread.put({
    external_id: `${idPrefix}${7_340_000 + id}`,
    order: null,
    product_sku: null,
    subject: null,
    preview: null,
    updated_at: at,
    heard_at: null,
    unread_count: 0,
    triage: null,
    tags: [],
    ...known,
    customer_phone: normalizePhoneUa(known.customer_phone),
    id,
  })
}

/** What a conversation about this order knows from the start. */
export const aboutOrder = (order: OrderFacts): NewThread => ({
  shop_id: order.shop_id,
  marketplace: order.marketplace,
  customer_name: fullName(order.client_first_name, order.client_last_name),
  customer_phone: order.phone,
  order: order.id,
  product_sku: order.lines[0]?.sku || null,
})

/** The conversation about an order, else the latest one of its buyer with the same shop. */
export function threadOfOrder(store: Store, order: OrderFacts): ChatThreadFacts | undefined {
  const phone = normalizePhoneUa(order.phone)
  const ofBuyer = phone ? store.chatThread.where('customer_phone', phone) : []
  const inShop = ofBuyer.filter(({ shop_id }) => shop_id === order.shop_id)
  return (
    store.chatThread.find('order', order.id) ?? store.chatThread.get(order.chat_thread ?? 0) ?? newestFirst(inShop)[0]
  )
}

/** The conversation that an order is agreed in. Most channels tell no phone: the first that is typed is its buyer's. */
export function threadOfSale(store: Store, id: number, { phone, shop_id }: Pick<NewOrder, 'phone' | 'shop_id'>) {
  const thread = store.chatThread.get(id)
  if (thread?.shop_id !== shop_id) return undefined
  if (!thread.customer_phone) store.chatThread.put({ ...thread, customer_phone: normalizePhoneUa(phone) })
  return id
}

const CONNECTED: Record<string, (shop: ShopFacts) => unknown> = {
  prom: ({ secrets }) => secrets.prom_api_token,
  rozetka: ({ secrets }) => secrets.rozetka_api_token ?? secrets.rozetka_password,
  telegram: (shop) =>
    shop.secrets.telegram_bot_token ?? shop.secrets.telegram_session ?? shop.telegram_business?.enabled,
  olx: (shop) => shop.has_olx,
  instagram: (shop) => shop.has_ig && shop.ig_status !== ACCESS_LOST,
  viber: ({ secrets }) => secrets.viber_bot_token,
  viber_number: ({ secrets }) => secrets.viber_number_key,
  whatsapp: ({ secrets }) => secrets.whatsapp_key,
  tiktok: ({ secrets }) => secrets.tiktok_key,
}
/** `channel` as `fileChannelOf` names it. */
export const isChannelConnected = (shop: ShopFacts | undefined, channel: string) =>
  Boolean(shop && CONNECTED[channel]?.(shop))

/** Instagram takes replies for a day after the buyer's last message. */
export function windowEnd({ marketplace, heard_at, updated_at }: ChatThreadFacts): string | null {
  if (marketplace !== 'instagram') return null
  return heard_at ? later(heard_at, DAY) : updated_at
}

type OnChannel = Pick<ChatThreadFacts, 'shop_id' | 'marketplace' | 'external_id'>

/** Its cabinet may have moved to another ФОП. */
const isThreadConnected = (store: Store, thread: OnChannel) =>
  isChannelConnected(store.shop.get(tellingShop(store, thread)), fileChannelOf(thread))

function needChannel(store: Store, thread: OnChannel, text: string) {
  const label = threadChannelLabel(thread)
  if (!isThreadConnected(store, thread))
    refuse(409, `${label.replace(/а$/, 'у')} не підключено до цього ФОПа — повідомлення не надіслано`)
  const refusal = endedKeyText(store, tellingShop(store, thread), thread.marketplace)
  if (refusal) refuse(409, `${refusal} — повідомлення не надіслано`)
  if (store.gateway.get(gatewayId(fileChannelOf(thread), thread.shop_id))?.state)
    refuse(409, `${label}: номер не активний в E-chat — повідомлення не надіслано`)
  if (playsIn('refused', text)) refuse(400, `${label} не приймає повідомлення — спробуйте трохи згодом`)
}
export function needOpenThread(store: Store, thread: ChatThreadFacts, text: string, at: string) {
  needChannel(store, thread, text)
  const end = windowEnd(thread)
  if (end && end <= at) refuse(409, 'Вікно відповіді Instagram закрите — клієнт має написати першим')
}

export interface Said {
  text?: string
  attachments?: ChatAttachmentRecord[]
}
export const previewOf = ({ text, attachments: [first] = [] }: Said) =>
  text?.slice(0, 300) || `[${first?.label ?? (first?.kind === 'image' ? 'Фото' : 'Файл')}]`

/** Only writes it down: what is to be sent goes through `sendChatMessage`. */
export function addMessage(store: Store, threadId: number, direction: 'in' | 'out', said: Said, at: string) {
  const before = store.chatThread.get(threadId) ?? refuse(404, 'Чат не знайдено')
  const { text = '', attachments = [] } = said
  const id = store.chatMessage.nextId()
  const message = store.chatMessage.put({ id, thread: threadId, direction, text, attachments, sent_at: at })
  const unread = direction === 'in' ? { unread_count: before.unread_count + 1, heard_at: at, triage: null } : {}
  const thread = store.chatThread.put({ ...before, ...unread, preview: previewOf(said), updated_at: at })
  return { thread, message }
}

/** The one way of a seller's message to a buyer. It refuses before it writes. */
export function sendChatMessage(store: Store, thread: ChatThreadFacts, said: Said, at: string): ChatMessageFacts {
  needOpenThread(store, thread, said.text ?? '', at)
  return addMessage(store, thread.id, 'out', said, at).message
}

/** Prom and Rozetka keep a conversation for each order. */
export const hasOwnChat = ({ marketplace }: OrderFacts) => marketplace === 'prom' || marketplace === 'rozetka'
/** Elsewhere only after the buyer has written; nowhere once the seller has disconnected it. */
export function canWriteToBuyer(store: Store, order: OrderFacts): boolean {
  const thread = hasOwnChat(order) ? { ...order, external_id: '' } : threadOfOrder(store, order)
  return thread !== undefined && isThreadConnected(store, thread)
}

/** Writes to the buyer of an order; at Prom and Rozetka the order's conversation is begun where there is none. */
export function writeToBuyer(store: Store, order: OrderFacts, text: string, at: string): ChatThreadFacts {
  const known = hasOwnChat(order) ? store.chatThread.find('order', order.id) : threadOfOrder(store, order)
  if (!known && !hasOwnChat(order)) refuse(409, 'Чату з покупцем цього замовлення ще немає')
  if (!known) needChannel(store, { ...order, external_id: '' }, text)
  const thread = known ?? openThread(store, aboutOrder(order), at)
  sendChatMessage(store, thread, { text }, at)
  return store.chatThread.get(thread.id) ?? thread
}

/** A buyer's message comes in. */
export function receiveChatMessage(store: Store, threadId: number, said: Said, at: string): ChatMessageFacts {
  const isFirst = store.chatMessage.where('thread', threadId).length === 0
  const { thread, message } = addMessage(store, threadId, 'in', said, at)
  noteGatewayEvent(store, thread.shop_id, fileChannelOf(thread), at)
  emit(store, 'chat.message', { thread, message, isFirst }, at)
  return message
}

export function changeThread(store: Store, id: number, change: Partial<Omit<ChatThreadFacts, 'id'>>) {
  const thread = store.chatThread.get(id)
  if (thread) store.chatThread.put({ ...thread, ...change })
}
