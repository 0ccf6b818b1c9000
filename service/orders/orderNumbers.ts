import { dayStart, kyivDay } from '../core/days'
import { isReplaying } from '../core/events'
import type { Store } from '../core/facts'
import { uiPrefsOf } from '../core/uiPrefs'

/**
 * The account's own number for an order that comes in now. History (a first load, demo data) comes in any order and
 * gets none here: whoever replays it calls `numberOrders` at its end.
 */
export function nextOrderNumber(store: Store, created: string): number | null {
  const { order_numbers, order_numbers_since } = uiPrefsOf(store)
  if (!order_numbers || isReplaying(store)) return null
  return kyivDay(created) >= (order_numbers_since ?? '') ? store.localNumber.nextId() : null
}

/** Numbers the orders since the chosen day, else since the first number, that have none yet, the oldest first. */
export function numberOrders(store: Store) {
  const { order_numbers, order_numbers_since } = uiPrefsOf(store)
  if (!order_numbers) return
  const orders = store.order.all()
  const [first] = orders.flatMap(({ local_no, date_created }) => (local_no === null ? [] : date_created)).sort()
  const since = order_numbers_since ? dayStart(order_numbers_since) : first
  if (!since) return
  const waiting = orders
    .filter(({ local_no, date_created }) => local_no === null && date_created >= since)
    .sort((one, other) => one.date_created.localeCompare(other.date_created) || one.id - other.id)
  for (const order of waiting) store.order.put({ ...order, local_no: store.localNumber.nextId() })
}

/** With the numbering switched off an order keeps its number, but is called by the marketplace's again. */
export const shownNumber = (store: Store, { local_no }: { local_no: number | null }): number | null =>
  uiPrefsOf(store).order_numbers ? local_no : null
