import { orderStage } from '@/core/vocab/orderPhases'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { remembering, rememberingLast } from '../core/remembered'
import { type DropperOrderFacts, dropperHolder } from '../dropship/dropperOrder'
import type { OrderFacts } from '../orders/orderFacts'
import { articleNow } from './cardFacts'
import { sourceOf } from './places'
import { orderHolder } from './soldCosts'

const isToSend = (order: OrderFacts) => order.stock_deducted && ['new', 'working'].includes(orderStage(order))

const isDropperToSend = ({ is_written_off, delivery_state }: DropperOrderFacts) =>
  is_written_off && (delivery_state === null || delivery_state === 'created')

/** A marketplace's first quantities were without them already: no movement tells of these pieces. */
const loadedLines = remembering((store, order: OrderFacts) =>
  order.loaded_at && isToSend(order)
    ? order.lines.map(({ sku, quantity }) => ({ sku: articleNow(store, sku), quantity, order }))
    : [],
)

/** For all rows at once, since a page of the stock asks for many of them, at each letter of its search. */
const movedPieces = rememberingLast((store): ReadonlyMap<string, number> => {
  const waiting = new Set([
    ...store.order.all().flatMap((order) => (!order.loaded_at && isToSend(order) ? orderHolder(order.id) : [])),
    ...store.dropperOrder.all().flatMap((order) => (isDropperToSend(order) ? dropperHolder(order.id) : [])),
  ])
  const taken = new Map<string, Map<string, number>>()
  for (const { sku, order, holder = order && orderHolder(order), delta } of store.ledger.all()) {
    if (!holder || !waiting.has(holder)) continue
    const row = articleNow(store, sku)
    const ofRow = taken.get(row) ?? new Map<string, number>()
    taken.set(row, ofRow.set(holder, (ofRow.get(holder) ?? 0) - delta))
  }
  return new Map([...taken].map(([sku, ofRow]) => [sku, sumOf([...ofRow.values()], (pieces) => Math.max(0, pieces))]))
})

/** What orders have taken from a row, and lies on the shelf until their parcels leave: whoever counts there finds it. */
export function piecesToSend(store: Store, sku: string): number {
  const row = store.stock.get(sku)
  // Where another marketplace tells of more, the row has never been without them.
  const isOfRow = (order: OrderFacts) => row && sourceOf(store, row, { order })?.held === row.qty
  const loaded = loadedLines(store, store.order.all()).filter((line) => line.sku === sku && isOfRow(line.order))
  return (movedPieces(store).get(sku) ?? 0) + sumOf(loaded, ({ quantity }) => quantity)
}
