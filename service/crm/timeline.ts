import { hasRight, mayUseShop } from '@/core/access'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import type { CustomerTimelineItem, OrderRef, TimelinePage } from '@/crm/timeline'
import { callRecord } from '../conversations/callViews'
import { messagesOf, threadOfOrder } from '../conversations/chatFacts'
import type { OrderFacts } from '../orders/orderFacts'
import { type Buyer, carrierOf, type Viewer } from './customerViews'

/** What one part of the system knows of a buyer, in any order. The history itself stores nothing. */
type TimelineSource = (viewer: Viewer, buyer: Buyer) => CustomerTimelineItem[]

const refOf = ({ order_id, marketplace }: OrderFacts): OrderRef => ({ order_id, marketplace })

const placedOrders: TimelineSource = ({ store }, { orders }) =>
  orders.map((order) => ({
    kind: 'order',
    id: order.id,
    at: order.date_created,
    ref: refOf(order),
    meta: {
      canceled: isCanceledStatus(order.status),
      marketplace: order.marketplace,
      price: order.amount_total,
      status: store.customStatus.get(String(order.status))?.name ?? order.status,
      delivery: carrierOf(order),
      shop: store.shop.get(order.shop_id)?.name,
    },
  }))

const parcelOutcomes: TimelineSource = (_viewer, { orders }) =>
  orders.flatMap((order) => {
    if (!order.parcel) return []
    const { category, label, actual_at } = order.parcel
    if (category !== 'delivered' && category !== 'refused' && category !== 'returned') return []
    const at = actual_at ?? order.date_modified
    return { kind: 'delivery', id: order.id, at, title: label, ref: refOf(order), meta: { category } }
  })

const copiedTexts: TimelineSource = ({ store }, { orders }) =>
  orders.flatMap((order) =>
    store.copiedText
      .where('order', order.id)
      .map(({ id, at, label }) => ({ kind: 'viber', id, at, title: label, ref: refOf(order) })),
  )

const chats: TimelineSource = ({ store, user }, { customer, orders }) => {
  if (!hasRight(user, 'chats')) return []
  const ofOrders = orders.flatMap((order) => threadOfOrder(store, order) ?? [])
  return [...new Set([...store.chatThread.where('customer_phone', customer.phone), ...ofOrders])]
    .filter((thread) => mayUseShop(user, thread.shop_id))
    .flatMap(({ id: thread_id, marketplace }) =>
      messagesOf(store, thread_id)
        .filter((message) => !message.is_deleted)
        .map(({ id, sent_at, text, direction }) => ({
          kind: 'chat',
          id,
          at: sent_at,
          text,
          ref: { thread_id },
          meta: { marketplace, direction },
        })),
    )
}

const calls: TimelineSource = ({ store, user }, { customer }) => {
  if (!hasRight(user, 'calls')) return []
  return store.call
    .where('phone', customer.phone)
    .filter((call) => call.ended_at && mayUseShop(user, call.shop_id))
    .map((call) => {
      const { id, started_at, direction, disposition, billsec, employee, provider, ai } = callRecord(store, call)
      return { kind: 'call', id, at: started_at, meta: { direction, disposition, billsec, employee, provider, ai } }
    })
}

const tasks: TimelineSource = ({ store, user }, { customer, orders }) => {
  if (!hasRight(user, 'tasks')) return []
  const linked = (type: string, id: string | number) =>
    store.task.where('linked_id', id).filter((task) => task.linked_type === type)
  const ofOrders = orders.flatMap(({ id, order_id }) =>
    linked('order', order_id).filter(({ order = id }) => order === id),
  )
  return [...linked('customer', customer.id), ...new Set(ofOrders)].map(
    ({ id, created_at, title, completed_at, due_at }) => ({
      kind: 'task',
      id,
      at: created_at,
      title,
      meta: { done: completed_at !== null, due_at },
    }),
  )
}

const automationRuns: TimelineSource = ({ store }, { orders }) =>
  orders.flatMap((order) =>
    store.automationRun.where('order', order.id).flatMap(({ id, rule, steps }) => {
      const done = steps.filter(({ status }) => status === 'done')
      const text = done.map(({ note }) => note).join(' · ')
      return done[0] ? { kind: 'automation', id, at: done[0].due_at, title: rule, text, ref: refOf(order) } : []
    }),
  )

const SOURCES: readonly TimelineSource[] = [
  placedOrders,
  parcelOutcomes,
  copiedTexts,
  chats,
  calls,
  tasks,
  automationRuns,
]

/** No two events share it, so those of one moment are neither lost nor doubled between two pages. */
const cursorOf = ({ at, kind, id }: CustomerTimelineItem) =>
  `${new Date(at).toISOString()}|${kind}|${String(id).padStart(16, '0')}`

export function timelinePage(viewer: Viewer, buyer: Buyer, asked: { limit: number; before?: string }): TimelinePage {
  const older = SOURCES.flatMap((source) => source(viewer, buyer))
    .map((item) => ({ item, cursor: cursorOf(item) }))
    .filter(({ cursor }) => !asked.before || cursor < asked.before)
    .sort((one, other) => (one.cursor < other.cursor ? 1 : -1))
  const page = older.slice(0, asked.limit)
  return {
    items: page.map(({ item }) => item),
    next_before: older.length > page.length ? (page.at(-1)?.cursor ?? null) : null,
  }
}
