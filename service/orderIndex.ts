import { isCanceledStatus } from '@/core/orderStatuses'
import type { Store } from './facts'
import type { OrderFacts } from './orderFacts'
import { mayUseShop } from './rights'
import { type RouteCall, refuse } from './route'

/** What is counted over all orders. It is made anew only after an order has changed. */
interface OrderIndex {
  newestFirst: readonly OrderFacts[]
  byCustomer: ReadonlyMap<number, BuyerFigures>
  byNumber: ReadonlyMap<string, OrderFacts>
}
interface BuyerFigures {
  /** Parcels that were collected, and those that came back. */
  taken: number
  refused: number
  /** Orders without the cancelled ones, and their sum. */
  orders: number
  spent: number
}
const indexes = new WeakMap<readonly OrderFacts[], OrderIndex>()

export function orderIndex(store: Store): OrderIndex {
  const all = store.order.all()
  const known = indexes.get(all)
  if (known) return known
  const newestFirst = [...all].sort((a, b) =>
    a.date_created === b.date_created ? b.id - a.id : a.date_created < b.date_created ? 1 : -1,
  )
  const byCustomer = new Map<number, BuyerFigures>()
  const byNumber = new Map<string, OrderFacts>()
  for (const order of newestFirst) {
    if (!byNumber.has(order.order_id)) byNumber.set(order.order_id, order)
    if (!order.customer_id) continue
    const buyer = byCustomer.get(order.customer_id) ?? { taken: 0, refused: 0, orders: 0, spent: 0 }
    const category = order.parcel?.category
    if (category === 'delivered') buyer.taken++
    if (category === 'refused' || category === 'returned') buyer.refused++
    if (!isCanceledStatus(order.status)) {
      buyer.orders++
      buyer.spent += order.amount_total
    }
    byCustomer.set(order.customer_id, buyer)
  }
  const index = { newestFirst, byCustomer, byNumber }
  indexes.set(all, index)
  return index
}

/** By the server's key, else by the number at the channel: chats and bank incomings know only that one. */
export const findOrder = (store: Store, key: string): OrderFacts | undefined =>
  store.order.get(Number(key)) ?? orderIndex(store).byNumber.get(key)

/** The order that an address names, for this person. What belongs to a shop closed to them does not exist for them. */
export function askedOrder(call: Pick<RouteCall<unknown>, 'store' | 'params' | 'user'>, key = call.params.id ?? '') {
  const order = findOrder(call.store, key)
  return order && mayUseShop(call.user, order.shop_id) ? order : refuse(404, 'Замовлення не знайдено')
}

const MOST_AT_ONCE = 500
/** What a bulk action was asked for; a part of it would look like the whole. */
export function bulkList(asked: unknown): unknown[] {
  if (!Array.isArray(asked) || asked.length === 0) return refuse(422, 'Не обрано жодного замовлення')
  if (asked.length > MOST_AT_ONCE) refuse(422, `Обрано ${asked.length} замовлень, а за раз можна до ${MOST_AT_ONCE}`)
  return asked
}

/** The orders that a list of references names and that this person may touch. */
export function askedOrders({ store, user }: Pick<RouteCall<unknown>, 'store' | 'user'>, refs: unknown): OrderFacts[] {
  const found = new Map<number, OrderFacts>()
  for (const ref of bulkList(refs)) {
    const order = findOrder(store, String((ref as { id?: unknown } | null)?.id))
    if (order && mayUseShop(user, order.shop_id)) found.set(order.id, order)
  }
  return [...found.values()]
}
