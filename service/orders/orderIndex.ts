import { mayUseShop } from '@/core/access'
import { isSentBack } from '@/core/vocab/delivery'
import type { Store } from '../core/facts'
import { field, type Input } from '../core/fields'
import { type RouteCall, refuse } from '../core/route'
import { isSale } from './orderEconomics'
import type { OrderFacts } from './orderFacts'

/** What is counted over all orders. It is made anew only after an order has changed. */
interface OrderIndex {
  newestFirst: readonly OrderFacts[]
  /** Each buyer's orders, the newest first. */
  ordersByCustomer: ReadonlyMap<number, readonly OrderFacts[]>
  byCustomer: ReadonlyMap<number, BuyerFigures>
  byNumber: ReadonlyMap<string, OrderFacts>
}
interface BuyerFigures {
  /** Parcels that were collected, and those that came back. */
  taken: number
  refused: number
  /** Orders that count as sales, and their sum. */
  orders: number
  spent: number
}
const indexes = new WeakMap<readonly OrderFacts[], OrderIndex>()

export function buyerFigures(orders: readonly OrderFacts[]): BuyerFigures {
  const buyer = { taken: 0, refused: 0, orders: 0, spent: 0 }
  for (const order of orders) {
    const category = order.parcel?.category
    if (category === 'delivered') buyer.taken++
    if (isSentBack(category)) buyer.refused++
    if (!isSale(order)) continue
    buyer.orders++
    buyer.spent += order.amount_total
  }
  return buyer
}

export function orderIndex(store: Store): OrderIndex {
  const all = store.order.all()
  const known = indexes.get(all)
  if (known) return known
  const newestFirst = [...all].sort((a, b) =>
    a.date_created === b.date_created ? b.id - a.id : a.date_created < b.date_created ? 1 : -1,
  )
  const ordersByCustomer = new Map<number, OrderFacts[]>()
  const byNumber = new Map<string, OrderFacts>()
  for (const order of newestFirst) {
    if (!byNumber.has(order.order_id)) byNumber.set(order.order_id, order)
    if (!order.customer_id) continue
    const own = ordersByCustomer.get(order.customer_id)
    if (own) own.push(order)
    else ordersByCustomer.set(order.customer_id, [order])
  }
  const byCustomer = new Map([...ordersByCustomer].map(([id, orders]) => [id, buyerFigures(orders)]))
  const index = { newestFirst, ordersByCustomer, byCustomer, byNumber }
  indexes.set(all, index)
  return index
}

/** A buyer's orders in the shops that are open to this person, the newest first. */
export const seenOrdersOf = (store: Store, user: RouteCall['user'], customer: number): OrderFacts[] =>
  (orderIndex(store).ordersByCustomer.get(customer) ?? []).filter((order) => mayUseShop(user, order.shop_id))

/**
 * By the server's key, else by the number at the channel: chats and bank incomings know only that one. One order's number
 * may be another's key, or occur at two channels: who knows the `marketplace` gets the order from there.
 */
export function findOrder(store: Store, key: string, marketplace?: string | null): OrderFacts | undefined {
  // The index is made anew after each write: whoever goes through many orders by their keys needs none.
  const found = store.order.get(Number(key)) ?? orderIndex(store).byNumber.get(key)
  if (!marketplace || found?.marketplace === marketplace) return found
  return orderIndex(store).newestFirst.find((one) => one.order_id === key && one.marketplace === marketplace) ?? found
}

/** The order that an address names, for this person. What belongs to a shop closed to them does not exist for them. */
export function askedOrder(call: Pick<RouteCall, 'store' | 'params' | 'user'>, key = call.params.id ?? '') {
  const order = findOrder(call.store, key)
  return order && mayUseShop(call.user, order.shop_id) ? order : refuse(404, 'Замовлення не знайдено')
}

/** The orders of a bulk action. `bulkList` has the words for too few and too many. */
export const ORDER_REFS = field.list(field.object({ id: field.text(100) }), 10_000).default([])

const MOST_AT_ONCE = 500
/** What a bulk action was asked for; a part of it would look like the whole. */
export function bulkList<Item>(asked: readonly Item[]): readonly Item[] {
  if (asked.length === 0) refuse(422, 'Не обрано жодного замовлення')
  if (asked.length > MOST_AT_ONCE) refuse(422, `Обрано замовлень: ${asked.length}, а за раз можна до ${MOST_AT_ONCE}`)
  return asked
}

/** The orders that a list of references names and that this person may touch. */
export function askedOrders(
  { store, user }: Pick<RouteCall, 'store' | 'user'>,
  refs: Input<typeof ORDER_REFS>,
): OrderFacts[] {
  const found = new Map<number, OrderFacts>()
  for (const ref of bulkList(refs)) {
    const order = findOrder(store, ref.id)
    if (order && mayUseShop(user, order.shop_id)) found.set(order.id, order)
  }
  return [...found.values()]
}
