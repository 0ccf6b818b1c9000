import { orderPhase } from '@/core/vocab/orderPhases'
import type { Store } from '../core/facts'
import { roundedRate, sumOf } from '../core/money'
import type { OrderFacts } from '../orders/orderFacts'
import { articleNow } from './cardFacts'
import { kitsWith } from './kitFacts'
import type { Purchase, StockFacts } from './stockFacts'

const isWaiting = (order: OrderFacts) => !order.ttn && orderPhase(order) !== 'done'

/** Lines whose pieces are still to come, that of whoever has waited longest first. */
function awaitedLines(store: Store, { id, qty }: StockFacts) {
  let owed = -Math.min(0, qty ?? 0)
  if (owed === 0) return []
  return (
    store.order
      .all()
      .filter((order) => order.stock_deducted && isWaiting(order))
      .flatMap((order) => order.lines.map((line) => ({ order: order.id, at: order.date_created, line })))
      .filter(({ line }) => line.unit_cost === null && articleNow(store, line.sku) === id)
      // The latest have taken the row below zero; the pieces of earlier ones were there.
      .sort((one, other) => other.at.localeCompare(one.at) || other.order - one.order)
      .filter(({ line }) => {
        const isOwed = owed > 0
        owed -= line.quantity
        return isOwed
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
  const awaited = new Set(awaitedLines(store, row).map(({ line }) => line.id))
  for (const order of store.order.all()) {
    if (order.lines.every(({ unit_cost }) => unit_cost !== null)) continue
    const mayWait = (qty === null || qty < 0) && isWaiting(order)
    const lines = order.lines.map((line) => {
      const sku = articleNow(store, line.sku)
      // Of uncounted goods, and of a kit's parts, nobody knows whose are still to come.
      if (mayWait && (qty === null || sku !== id || awaited.has(line.id))) return line
      const cost = line.unit_cost ?? costs.get(sku) ?? null
      return cost === line.unit_cost ? line : { ...line, unit_cost: cost }
    })
    if (lines.some((line, place) => line !== order.lines[place])) store.order.put({ ...order, lines })
  }
}

/** Pieces that come to a row below zero are those that orders wait for, and cost them what they have cost. */
export function costAwaited(store: Store, row: StockFacts, come: readonly Purchase[]) {
  const lines = awaitedLines(store, row)
  if (lines.length === 0) return
  const pieces = come.flatMap(({ unit_cost, qty }) => Array<number | null>(qty).fill(unit_cost))
  for (const { order, line } of lines) {
    const costs = pieces.splice(0, line.quantity).filter((cost) => cost !== null)
    const known = store.order.get(order)
    if (costs.length === 0 || !known) continue
    const unit_cost = roundedRate(sumOf(costs, (cost) => cost) / costs.length)
    store.order.put({ ...known, lines: known.lines.map((one) => (one.id === line.id ? { ...one, unit_cost } : one)) })
  }
}
