import { mayUseShop } from '@/core/access'
import { isSentBack } from '@/core/vocab/delivery'
import { accountOf, type Store } from '../core/facts'
import { field, type Input } from '../core/fields'
import { type RouteCall, refuse } from '../core/route'
import { isSale } from './orderEconomics'
import type { OrderFacts } from './orderFacts'

interface BuyerFigures {
  /** Parcels that were collected, and those that came back. */
  taken: number
  refused: number
  /** Orders that count as sales, and their sum. */
  orders: number
  spent: number
}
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

const byAge = (a: OrderFacts, b: OrderFacts) =>
  a.date_created === b.date_created ? b.id - a.id : a.date_created < b.date_created ? 1 : -1
interface OrderIndex {
  all: readonly OrderFacts[]
  newestFirst: readonly OrderFacts[]
  oldestFirst: readonly OrderFacts[]
}
const indexes = new Map<number, OrderIndex>()

/** All orders as they are now, in the order of last time: those are sorted in no time. */
function nearlySorted(store: Store, all: readonly OrderFacts[], last: OrderIndex | undefined): OrderFacts[] {
  const { order } = store
  const known: OrderFacts[] = []
  for (const { id } of last?.newestFirst ?? []) {
    const now = order.get(id)
    if (now) known.push(now)
  }
  if (known.length === all.length) return known
  const isKnown = new Set(known)
  return [...all.filter((one) => !isKnown.has(one)), ...known]
}

/** All orders by their age. They are sorted anew only after one has changed. */
export function orderIndex(store: Store): OrderIndex {
  const all = store.order.all()
  const last = indexes.get(accountOf(store))
  if (last?.all === all) return last
  const newestFirst = nearlySorted(store, all, last).sort(byAge)
  const index = { all, newestFirst, oldestFirst: newestFirst.toReversed() }
  indexes.set(accountOf(store), index)
  return index
}

/** A buyer's orders, the newest first. */
export const ordersOfBuyer = (store: Store, customer: number): OrderFacts[] =>
  store.order.where('customer_id', customer).toSorted(byAge)

/** Those in the shops that are open to this person. */
export const seenOrdersOf = (store: Store, user: RouteCall['user'], customer: number): OrderFacts[] =>
  ordersOfBuyer(store, customer).filter((order) => mayUseShop(user, order.shop_id))

/**
 * By the server's key, else by the number at the channel: chats and bank incomings know only that one. One order's number
 * may be another's key, or occur at two channels: who knows the `marketplace` gets the order from there.
 */
export function findOrder(store: Store, key: string, marketplace?: string | null): OrderFacts | undefined {
  const called = store.order.where('order_id', key).toSorted(byAge)
  const found = store.order.get(Number(key)) ?? called[0]
  if (!marketplace || found?.marketplace === marketplace) return found
  return called.find((one) => one.marketplace === marketplace) ?? found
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
