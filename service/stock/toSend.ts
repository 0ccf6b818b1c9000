import { orderStage } from '@/core/vocab/orderPhases'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { remembering, rememberingLast } from '../core/remembered'
import { type DropperOrderFacts, dropperHolder } from '../dropship/dropperOrder'
import type { OrderFacts } from '../orders/orderFacts'
import { articleNow } from './cardFacts'
import { goodsOf } from './pieceCosts'
import { sourceOf } from './places'
import { orderHolder } from './soldCosts'
import { kitBehind } from './stockFacts'

export const isToSend = (order: OrderFacts) => order.stock_deducted && ['new', 'working'].includes(orderStage(order))

const isDropperToSend = ({ is_written_off, delivery_state }: DropperOrderFacts) =>
  is_written_off && (delivery_state === null || delivery_state === 'created')

const goodsIn = (store: Store, order: OrderFacts) =>
  order.lines.flatMap((line) =>
    goodsOf(store, order, line).map(({ sku, qty }) => ({ sku: articleNow(store, sku), qty: qty * line.quantity })),
  )

/** A marketplace's first quantities were without them already: no movement tells of these pieces. */
const loadedPieces = remembering((store, order: OrderFacts) =>
  order.loaded_at && isToSend(order) ? goodsIn(store, order).map((goods) => ({ ...goods, order })) : [],
)

/** For all rows at once, since a page of the stock asks for many of them, at each letter of its search. */
const movedPieces = rememberingLast((store): ReadonlyMap<string, number> => {
  const orders = store.order.all().filter((order) => !order.loaded_at && isToSend(order))
  const waiting = new Map([
    ...orders.map((order) => [orderHolder(order.id), goodsIn(store, order)] as const),
    ...store.dropperOrder
      .all()
      .filter(isDropperToSend)
      .map(({ id, lines }) => [dropperHolder(id), lines] as const),
  ])
  const taken = new Map<string, Map<string, number>>()
  function note(sku: string, holder: string, pieces: number) {
    const ofRow = taken.get(sku) ?? new Map<string, number>()
    taken.set(sku, ofRow.set(holder, (ofRow.get(holder) ?? 0) + pieces))
  }
  for (const { sku, order, holder = order && orderHolder(order), delta } of store.ledger.all())
    if (holder && waiting.has(holder)) note(articleNow(store, sku), holder, -delta)
  // What nobody counted as it was sold has left no movement.
  for (const [holder, goods] of waiting)
    for (const { sku, qty } of goods.filter((one) => !taken.get(one.sku)?.has(holder))) note(sku, holder, qty)
  return new Map([...taken].map(([sku, ofRow]) => [sku, sumOf([...ofRow.values()], (pieces) => Math.max(0, pieces))]))
})

/** What orders have taken from a row, and lies on the shelf until their parcels leave: whoever counts there finds it. */
export function piecesToSend(store: Store, sku: string): number {
  if (kitBehind(store, sku)) return 0
  const row = store.stock.get(sku)
  // Where another marketplace tells of more, the row has never been without them.
  const isOfRow = (order: OrderFacts) => !row || row.qty === null || sourceOf(store, row, { order })?.held === row.qty
  const loaded = loadedPieces(store, store.order.all()).filter((one) => one.sku === sku && isOfRow(one.order))
  return (movedPieces(store).get(sku) ?? 0) + sumOf(loaded, ({ qty }) => qty)
}
