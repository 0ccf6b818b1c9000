import { orderStage } from '@/core/vocab/orderPhases'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { remembering } from '../core/remembered'
import type { OrderFacts } from '../orders/orderFacts'
import { articleNow } from './cardFacts'
import { sourceOf } from './places'

const isToSend = (order: OrderFacts) => order.stock_deducted && ['new', 'working'].includes(orderStage(order))

/** A marketplace's first quantities were without them already: no movement tells of these pieces. */
const loadedLines = remembering((store, order: OrderFacts) =>
  order.loaded_at && isToSend(order)
    ? order.lines.map(({ sku, quantity }) => ({ sku: articleNow(store, sku), quantity, order }))
    : [],
)

/** What orders have taken from a row, and lies on the shelf until their parcels leave: whoever counts there finds it. */
export function piecesToSend(store: Store, sku: string): number {
  const taken = new Map<number, number>()
  for (const { order, delta } of store.ledger.where('sku', sku))
    if (order !== undefined) taken.set(order, (taken.get(order) ?? 0) - delta)
  const moved = sumOf([...taken], ([id, pieces]) => {
    const order = pieces > 0 ? store.order.get(id) : undefined
    return order && !order.loaded_at && isToSend(order) ? pieces : 0
  })
  const row = store.stock.get(sku)
  // Where another marketplace tells of more, the row has never been without them.
  const isOfRow = (order: OrderFacts) => row && sourceOf(store, row, { order })?.held === row.qty
  const loaded = loadedLines(store, store.order.all()).filter((line) => line.sku === sku && isOfRow(line.order))
  return moved + sumOf(loaded, ({ quantity }) => quantity)
}
