import type { Gaps } from '@/core/api/contract'
import { IS_ENGLISH, pickLang } from '@/core/lang'
import { matcher } from '@/core/search'
import { formatUtcDateTime, parseServerDate } from '@/core/time'
import type { ChatAttachmentRecord } from './attachments'

/** One conversation with one buyer on one channel. */
export interface ChatThreadRecord {
  id: number
  marketplace: string
  /** The channel's own id: "vn:" begins that of a Viber number's chat, "ttc:" that of a TikTok comment. */
  external_id: string | number
  external_url: string | null
  shop_id: number
  shop_name: string | null
  customer_name: string | null
  customer_phone: string | null
  /** What his orders call the buyer who has this phone: the channel may tell a nickname. */
  known_name?: string
  product_image: string | null
  product_sku: string | null
  /** The order's number at its marketplace, not its key. */
  order_id: string | number | null
  order_date: string | null
  subject: string | null
  last_message_preview: string | null
  updated_at: string
  is_unread: boolean
  unread_count: number
  ai_urgency: string | null
  ai_intent: string | null
  tags: string[]
  /** The product at Prom that the conversation is about. */
  context_item_id: string | number | null
}

export interface ChatReaction {
  emoji: string
  /** "out": the seller's. */
  by: string
}
export interface ChatMessageRecord {
  id: number
  text: string | null
  /** "out": the seller's. */
  direction: string
  sent_at: string | null
  is_deleted: boolean
  editable: boolean
  edited: boolean
  reaction: ChatReaction | null
  attachments?: ChatAttachmentRecord[]
}
/** Any colleague may have written what the buyer gets: to him it is the shop's word. */
export const authorOf = ({ direction }: Pick<ChatMessageRecord, 'direction'>, buyer: string | null | undefined) =>
  direction === 'out' ? pickLang('Ваш магазин', 'Your shop') : buyer || pickLang('Покупець', 'Customer')
/** What is shown of a thread of which the server says no more than its channel. */
export const UNKNOWN_THREAD = {
  external_id: '',
  external_url: null,
  shop_id: 0,
  shop_name: null,
  customer_name: null,
  customer_phone: null,
  product_image: null,
  product_sku: null,
  order_id: null,
  order_date: null,
  subject: null,
  last_message_preview: null,
  updated_at: '',
  is_unread: false,
  unread_count: 0,
  ai_urgency: null,
  ai_intent: null,
  tags: [],
  context_item_id: null,
} satisfies Gaps<ChatThreadRecord>

/** The messages; what the list says of the thread may be left out here. */
export interface ChatThreadDetail
  extends Pick<ChatThreadRecord, 'id' | 'marketplace'>,
    Partial<Omit<ChatThreadRecord, 'id' | 'marketplace'>> {
  /** Until when Instagram takes a reply. */
  window_expires_at: string | null
  /** Oldest first. */
  messages: ChatMessageRecord[]
}

export type ChatCountsRecord = Record<
  'unread' | 'total' | `${'prom' | 'rozetka' | 'telegram' | 'olx' | 'instagram' | 'ig_comments'}_unread`,
  number
>

export interface RecentUnreadThread
  extends Pick<ChatThreadRecord, 'updated_at' | 'marketplace' | 'shop_name' | 'customer_name' | 'subject'> {
  thread_id: number
  preview: string | null
}

type Needed = 'shop_id' | 'tags'
/** Whose it is and how it is marked may be unknown: none must stand in for them where money is asked for or tags are saved. */
export type ShownThread = Omit<ChatThreadRecord, Needed> & Partial<Pick<ChatThreadRecord, Needed>>

/** What a thread's own record says of it: for the rest its row in the list is asked. */
export const saidOf = (detail: ChatThreadDetail | undefined): Partial<ChatThreadDetail> =>
  Object.fromEntries(Object.entries(detail ?? {}).filter(([, value]) => value != null))

/** A thread by its row in the list, and what its own record says newer. */
export function wholeThread(listed: ChatThreadRecord | undefined, detail: ChatThreadDetail | undefined) {
  if (!detail) return listed
  return { ...UNKNOWN_THREAD, shop_id: undefined, tags: undefined, ...listed, ...saidOf(detail) } as ShownThread
}

type OnChannel = Pick<ChatThreadRecord, 'marketplace' | 'external_id'>

export const isViberNumberChat = ({ marketplace, external_id }: OnChannel) =>
  marketplace === 'viber' && String(external_id).startsWith('vn:')
export const viberLabel = (thread: OnChannel) => (isViberNumberChat(thread) ? 'Viber (номер)' : 'Viber')
/** By which the rules for files know the channel: a Viber number takes files, a Viber bot does not. */
export const fileChannelOf = (thread: OnChannel) => (isViberNumberChat(thread) ? 'viber_number' : thread.marketplace)

const ROZETKA = { label: pickLang('Розетка', 'Rozetka'), rgb: '44,154,74' }
const LOOKS: Record<string, { label: string; rgb: string }> = {
  instagram: { label: 'Instagram', rgb: '214,41,118' },
  olx: { label: 'OLX', rgb: '0,177,170' },
  telegram: { label: 'Telegram', rgb: '56,138,237' },
  prom: { label: 'Prom', rgb: '99,102,241' },
  viber: { label: 'Viber', rgb: '115,96,242' },
  whatsapp: { label: 'WhatsApp', rgb: '30,170,85' },
  tiktok: { label: 'TikTok', rgb: '254,44,85' },
}
export const channelRgb = (marketplace: string) => (LOOKS[marketplace] ?? ROZETKA).rgb

export function threadChannelLabel(thread: OnChannel): string {
  if (thread.marketplace === 'viber') return viberLabel(thread)
  if (thread.marketplace === 'tiktok' && String(thread.external_id).startsWith('ttc:')) return 'TikTok · коментар'
  return (LOOKS[thread.marketplace] ?? ROZETKA).label
}

const GATEWAY_BADGES: Record<string, { src: string; alt: string; title: string }> = {
  viber_number: { src: '/brands/app/viber-echat.png', alt: 'Viber · E-chat', title: 'Номер Viber · E-chat' },
  whatsapp: { src: '/brands/app/whatsapp-echat.svg', alt: 'WhatsApp · E-chat', title: 'Номер WhatsApp · E-chat' },
  tiktok: { src: '/brands/app/tiktok-echat.svg', alt: 'TikTok · E-chat', title: 'TikTok · E-chat' },
}
/** The mark of a conversation that comes through E-chat. */
export const gatewayBadge = (thread: OnChannel) => GATEWAY_BADGES[fileChannelOf(thread)]

export function brToNewline<Text extends string | null | undefined>(text: Text): Text {
  return (text ? text.replace(/<\s*br\s*\/?\s*>/gi, '\n') : text) as Text
}

export function formatChatDate(text: string | null | undefined): string {
  if (!IS_ENGLISH) return formatUtcDateTime(text)
  const parts = { day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit' } as const
  return parseServerDate(text)?.toLocaleString('en-GB', parts) ?? ''
}

/** Finds whatever a thread's record says. */
export function searchThreads<Thread extends object>(threads: Thread[], typed: string): Thread[] {
  const fits = matcher(typed)
  return threads.filter((thread) => fits(...Object.values(thread)))
}

export const NO_CONNECTION_TEXT = pickLang(
  'Немає звʼязку з сервером — спробуйте ще раз',
  'No connection to the server — please try again',
)
