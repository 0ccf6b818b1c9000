import type { Store } from '../core/facts'
import { roundedRate } from '../core/money'
import type { OrderFacts, OrderLineFacts } from '../orders/orderFacts'
import { costOfParts, partsToTake, piecesOf } from './batchFacts'
import { articleNow } from './cardFacts'
import { partsNow, takenKit } from './kitFacts'
import { keepRest } from './purchases'
import { isWaiting, movesFor, orderHolder, partsHeld, takenBy } from './soldCosts'
import { rowNow, rowOf } from './stockFacts'

// Every piece belongs to a purchase, or to those that were there before any. The ledger notes which pieces an order has,
// and nothing keeps a copy of what they have cost: a purchase that is corrected corrects its orders.

/** What a piece of this line is made of: itself, or the components of a set as it was sold. */
export function goodsOf(store: Store, order: OrderFacts, { sku }: OrderLineFacts) {
  const set = takenKit(store, orderHolder(order.id), articleNow(store, sku))
  return set ? partsNow(store, set.components) : [{ sku, qty: 1 }]
}

/** What one of these goods has cost that this order has; null while nobody knows. */
export function pieceCostOf(store: Store, order: OrderFacts, sku: string): number | null {
  const article = articleNow(store, sku)
  const row = rowOf(store, article)
  if (!row) return null
  // What was sold before its article has joined another, has its batches there.
  const batches = article === sku ? row.batches : [...row.batches, ...(rowOf(store, sku)?.batches ?? [])]
  const rests = order.lines.flatMap((line) => line.rests ?? [])
  const rest = batches.find(({ id }) => rests.includes(id))
  const moves = movesFor(store, orderHolder(order.id), row)
  const held = partsHeld(moves)
  // One may have been there before any purchase, and the others were bought for him.
  const untold = held.length > 0 && rest ? takenBy(moves) - piecesOf(held) : 0
  const cost = costOfParts(batches, rest && untold > 0 ? [...held, { batch: rest.id, qty: untold }] : held)
  if (cost !== null) return cost
  if (rest || isWaiting(order)) return rest?.unit_cost ?? row.cost_price
  // Sold before these goods stood in the stock, or before anybody knew their cost: later purchases don't change it.
  const next = batches.find(({ purchased_at }) => purchased_at > order.date_created)
  return next?.cost_before || next?.unit_cost || row.cost_price
}

/** What a piece of this line has cost; null while nobody knows. Nothing else tells the cost of sold goods. */
export function unitCostOf(store: Store, order: OrderFacts, line: OrderLineFacts): number | null {
  if (line.noted_cost !== undefined) return line.noted_cost
  let sum = 0
  for (const { sku, qty } of goodsOf(store, order, line)) {
    const cost = pieceCostOf(store, order, sku)
    if (cost === null) return null
    sum += cost * qty
  }
  return roundedRate(sum)
}

/** What was there before any purchase, or is counted by nobody, goes on costing what it does as it is sold. */
export function withRests(store: Store, order: OrderFacts, line: OrderLineFacts, at: string): OrderLineFacts {
  const rests = goodsOf(store, order, line).flatMap(({ sku }) => {
    const row = rowNow(store, sku)
    if (!row || partsHeld(movesFor(store, orderHolder(order.id), row)).length > 0) return []
    // A marketplace that counts by itself has sold pieces that the row still shows.
    const [next] = partsToTake(row.batches, 1)
    if (next) return next.batch
    return keepRest(store, row, at).id
  })
  return rests.length > 0 ? { ...line, rests } : line
}
