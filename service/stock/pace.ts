import { normKey } from '@/core/format'
import { DAY, timeBefore } from '../core/days'
import type { Store } from '../core/facts'
import { isSale } from '../orders/orderEconomics'
import type { OrderFacts } from '../orders/orderFacts'
import { orderIndex } from '../orders/orderIndex'
import { articleNow } from './cardFacts'
import { kitBehind } from './stockFacts'

const PACE_DAYS = 30
/** After its first day a new seller would be told to buy thirty times what one buyer has taken. */
const LEAST_DAYS = 7
/** Days before the first sale would make everything look slow. */
export const daysOfSelling = (window: number, sinceFirstSale: number) =>
  Math.min(window, Math.max(LEAST_DAYS, sinceFirstSale))

/**
 * How many pieces of each article a day takes from the stock, by `normKey`: one stock serves all channels, so all their
 * sales empty it, those of droppers and of kits too.
 * `isFrom`: for cards that count by themselves, which only their own orders empty.
 */
export function dailyPace(
  store: Store,
  now: Date,
  days = PACE_DAYS,
  isFrom?: (order: OrderFacts) => boolean,
): ReadonlyMap<string, number> {
  const since = timeBefore(now, days)
  const sold = new Map<string, number>()
  const add = (article: string, pieces: number) => {
    const sku = articleNow(store, article)
    const key = normKey(sku)
    sold.set(key, (sold.get(key) ?? 0) + pieces)
    for (const part of kitBehind(store, sku)?.components ?? []) add(part.sku, part.qty * pieces)
  }
  const { newestFirst, oldestFirst } = orderIndex(store)
  for (const order of newestFirst) {
    if (order.date_created < since) break
    if (isSale(order) && (!isFrom || isFrom(order))) for (const { sku, quantity } of order.lines) add(sku, quantity)
  }
  for (const { created_at, is_written_off, lines } of isFrom ? [] : store.dropperOrder.all())
    if (created_at >= since && is_written_off) for (const { sku, qty } of lines) add(sku, qty)
  const first = oldestFirst[0] ? Date.parse(oldestFirst[0].date_created) : now.getTime()
  const selling = daysOfSelling(days, Math.ceil((now.getTime() - first) / DAY))
  return new Map([...sold].map(([key, pieces]) => [key, pieces / selling]))
}

/** For how many whole days, which every screen then shows alike; null where nothing sells or nobody counts. */
export const daysOfStock = (qty: number | null, pace = 0): number | null =>
  pace > 0 && qty !== null ? Math.floor(Math.max(0, qty) / pace) : null
