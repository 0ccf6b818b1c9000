import { orderPhase } from '@/core/vocab/orderPhases'
import type { Store } from '../core/facts'
import type { OrderFacts, OrderLineFacts } from '../orders/orderFacts'
import { type BatchPart, costOfParts, netParts } from './batchFacts'
import { articleNow } from './cardFacts'
import { kitsWith } from './kitFacts'
import type { LedgerFacts, StockFacts } from './stockFacts'

export const orderHolder = (id: number) => `order ${id}`
/** How this holder has moved the row so far: what he has of it, and from which batches. */
export const movesFor = (store: Store, holder: string, { id }: StockFacts): LedgerFacts[] =>
  store.ledger.where('holder', holder).filter(({ sku }) => articleNow(store, sku) === id)
export const partsHeld = (moves: readonly LedgerFacts[]) => netParts(moves.flatMap(({ parts = [] }) => parts))

/** Its goods are still to be sent. */
export const isWaiting = (order: OrderFacts) =>
  orderPhase(order) !== 'done' && (!order.parcel || order.parcel.category === 'created')

/** Orders whose pieces are still to come, and how many; whoever has waited longest first. `giver` gives his back. */
function awaitingOrders(store: Store, row: StockFacts, giver?: string) {
  let owed = -Math.min(0, row.qty ?? 0)
  if (owed === 0) return []
  return (
    store.order
      .all()
      .filter((order) => order.stock_deducted && orderHolder(order.id) !== giver)
      .flatMap((order) => {
        // What is sent keeps the cost that it has.
        const isOpen = (line: OrderLineFacts) => line.unit_cost === null || isWaiting(order)
        const lines = order.lines.filter((line) => isOpen(line) && articleNow(store, line.sku) === row.id)
        if (lines.length === 0) return []
        const held = partsHeld(movesFor(store, orderHolder(order.id), row)).reduce((sum, { qty }) => sum + qty, 0)
        // What has a cost and is from no batch, lay there before there were any.
        if (held === 0 && lines.every(({ unit_cost }) => unit_cost !== null)) return []
        const missing = lines.reduce((sum, { quantity }) => sum + quantity, 0) - held
        return missing > 0 ? [{ order, missing }] : []
      })
      // The latest have taken the row below zero; the pieces of earlier ones were there.
      .sort(
        (one, other) => other.order.date_created.localeCompare(one.order.date_created) || other.order.id - one.order.id,
      )
      .flatMap(({ order, missing }) => {
        const share = Math.min(owed, missing)
        owed -= share
        return share > 0 ? [{ id: order.id, missing: share }] : []
      })
      .reverse()
  )
}

/**
 * What no batch tells the cost of costs what its row says. Before the next pieces change that, what has been sold keeps it;
 * but for orders that still wait for those pieces.
 */
export function keepSoldCosts(store: Store, row: StockFacts) {
  const { id, qty, cost_price } = row
  const costs = new Map([[id, cost_price || null]])
  for (const kit of kitsWith(store, id)) costs.set(kit.id, store.stock.get(kit.id)?.cost_price || null)
  const awaited = new Set(awaitingOrders(store, row).map((order) => order.id))
  for (const order of store.order.all()) {
    if (order.lines.every(({ unit_cost }) => unit_cost !== null)) continue
    const mayWait = (qty === null || qty < 0) && isWaiting(order)
    const lines = order.lines.map((line) => {
      const sku = articleNow(store, line.sku)
      // Of uncounted goods, and of a kit's parts, nobody knows whose are still to come.
      if (mayWait && (qty === null || sku !== id || awaited.has(order.id))) return line
      const cost = line.unit_cost ?? costs.get(sku) ?? null
      return cost === line.unit_cost ? line : { ...line, unit_cost: cost }
    })
    if (lines.some((line, place) => line !== order.lines[place])) store.order.put({ ...order, lines })
  }
}

/**
 * Pieces that come to a row below zero are those that orders wait for (`before`: the row without them). From now on these
 * have them from their batches: they cost what those have cost, and go back there.
 */
export function giveToAwaiting(store: Store, before: StockFacts, come: readonly BatchPart[], giver?: string) {
  let left = [...come]
  for (const { id, missing } of awaitingOrders(store, before, giver)) {
    const given: BatchPart[] = []
    let wanted = missing
    left = left.flatMap((part) => {
      const qty = Math.min(wanted, part.qty)
      wanted -= qty
      if (qty > 0) given.push({ ...part, qty })
      return part.qty > qty ? [{ ...part, qty: part.qty - qty }] : []
    })
    if (given.length === 0) return
    giveParts(store, id, before, given)
  }
}

/** The order has these pieces too, or below 0 no longer: it costs what all of its pieces have cost. */
export function giveParts(store: Store, id: number, row: StockFacts, given: readonly BatchPart[]) {
  const moves = movesFor(store, orderHolder(id), row)
  const [order, taken] = [store.order.get(id), moves.at(-1)]
  if (!order || !taken) return
  store.ledger.put({ ...taken, parts: [...(taken.parts ?? []), ...given] })
  const { batches } = store.stock.get(row.id) ?? row
  const cost = costOfParts(batches, netParts([...partsHeld(moves), ...given]))
  const isTheirs = ({ sku }: OrderLineFacts) => articleNow(store, sku) === row.id
  const lines = order.lines.map((line) => (isTheirs(line) ? { ...line, unit_cost: cost ?? line.unit_cost } : line))
  store.order.put({ ...order, lines })
}
