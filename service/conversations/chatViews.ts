import type { ChatMessageRecord, ChatThreadDetail, ChatThreadRecord } from '@/conversations/chat'
import { fullName, normalizePhoneUa } from '@/core/format'
import { INSTAGRAM_SITE } from '@/core/outside'
import { CHANNELS } from '@/core/vocab/channels'
import { orderStage } from '@/core/vocab/orderPhases'
import { DAY } from '../core/days'
import type { Store } from '../core/facts'
import { customerByPhone } from '../crm/customerFacts'
import { promProduct } from '../orders/buyerLinks'
import type { OrderFacts } from '../orders/orderFacts'
import { articleNow } from '../stock/cardFacts'
import { type ChatMessageFacts, type ChatThreadFacts, messagesOf, windowEnd } from './chatFacts'

const CHANNEL_PAGES: Record<string, string> = {
  prom: CHANNELS.prom.cabinet,
  rozetka: CHANNELS.rozetka.cabinet,
  instagram: `${INSTAGRAM_SITE}/direct/inbox/`,
}

const isUnderway = (order: OrderFacts) => !['done', 'canceled'].includes(orderStage(order))

/** The one that the conversation is about, else the buyer's latest with the same shop that is not over yet. */
export function orderOfThread(
  store: Store,
  { id, order, customer_phone, shop_id }: ChatThreadFacts,
): OrderFacts | undefined {
  if (order !== null) return store.order.get(order)
  const buyer = customer_phone ? customerByPhone(store, customer_phone) : undefined
  return [...store.order.where('customer_id', buyer?.id ?? 0), ...store.order.where('chat_thread', id)]
    .filter((one) => one.shop_id === shop_id && isUnderway(one))
    .sort((one, other) => other.date_created.localeCompare(one.date_created))[0]
}

/** The conversations that name this order: its own, and wherever else its buyer writes meanwhile. */
export function threadsNaming(store: Store, order: OrderFacts): ChatThreadFacts[] {
  const phone = normalizePhoneUa(order.phone)
  const threads = [
    ...store.chatThread.where('order', order.id),
    ...(phone ? store.chatThread.where('customer_phone', phone) : []),
    ...[store.chatThread.get(order.chat_thread ?? 0) ?? []].flat(),
  ]
  // Of one that is over he goes on speaking there.
  const meant = isUnderway(order) ? undefined : order
  return [...new Set(threads)].filter((thread) => (orderOfThread(store, thread) ?? meant)?.id === order.id)
}

export function threadRecord(store: Store, thread: ChatThreadFacts): ChatThreadRecord {
  const { id, marketplace, external_id, shop_id, product_sku, subject, updated_at, unread_count, tags } = thread
  const order = orderOfThread(store, thread)
  const buyer = customerByPhone(store, thread.customer_phone)
  const isBuyerHere = buyer && store.order.where('customer_id', buyer.id).some((one) => one.shop_id === shop_id)
  return {
    id,
    marketplace,
    external_id,
    external_url: CHANNEL_PAGES[marketplace] ?? null,
    shop_id,
    shop_name: store.shop.get(shop_id)?.name ?? null,
    customer_name: thread.customer_name || null,
    customer_phone: thread.customer_phone || null,
    known_name: isBuyerHere ? fullName(buyer.first_name, buyer.last_name) : undefined,
    product_image: store.stock.get(articleNow(store, product_sku ?? ''))?.image_url || null,
    product_sku,
    order_id: order?.order_id ?? null,
    order_date: order?.date_created ?? null,
    subject,
    last_message_preview: thread.preview,
    updated_at,
    is_unread: unread_count > 0,
    unread_count,
    ai_urgency: thread.triage?.urgency ?? null,
    ai_intent: thread.triage?.intent ?? null,
    tags,
    context_item_id: (order && promProduct(store, order)) ?? null,
  }
}

/** Only Telegram lets a sent text be changed, and only for two days. */
export const isEditable = (thread: ChatThreadFacts, message: ChatMessageFacts, now: Date) =>
  thread.marketplace === 'telegram' &&
  message.direction === 'out' &&
  message.text !== '' &&
  now.getTime() - Date.parse(message.sent_at) < 2 * DAY

export function threadDetail(store: Store, thread: ChatThreadFacts, now: Date, origin: string): ChatThreadDetail {
  const messages = messagesOf(store, thread.id).map(
    (message): ChatMessageRecord => ({
      id: message.id,
      text: message.text || null,
      direction: message.direction,
      sent_at: message.sent_at,
      is_deleted: Boolean(message.is_deleted),
      editable: isEditable(thread, message, now),
      edited: Boolean(message.edited),
      reaction: message.reaction ?? null,
      attachments: message.attachments.map((one) => ({ ...one, url: one.url && origin + one.url })),
    }),
  )
  return { ...threadRecord(store, thread), window_expires_at: windowEnd(thread), messages }
}
