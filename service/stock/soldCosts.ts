import { orderPhase } from '@/core/vocab/orderPhases'
import type { Store } from '../core/facts'
import { roundedRate, sumOf } from '../core/money'
import type { OrderFacts } from '../orders/orderFacts'
import { articleNow } from './cardFacts'
import { kitsWith } from './kitFacts'
import type { Purchase, StockFacts } from './stockFacts'

/**
 * What no batch tells the cost of costs what its row says. Before the next pieces change that, what has been sold keeps it;
 * but for orders that still wait for those pieces.
 */
export function keepSoldCosts(store: Store, { id, qty, cost_price }: StockFacts) {
  const costs = new Map([[id, cost_price || null]])
  for (const kit of kitsWith(store, id)) costs.set(kit.id, store.stock.get(kit.id)?.cost_price || null)
  const isAwaited = qty === null || qty < 0
  for (const order of store.order.all()) {
    if (order.lines.every(({ unit_cost }) => unit_cost !== null)) continue
    if (isAwaited && !order.ttn && orderPhase(order) !== 'done') continue
    const lines = order.lines.map((line) => {
      const cost = line.unit_cost ?? costs.get(articleNow(store, line.sku)) ?? null
      return cost === line.unit_cost ? line : { ...line, unit_cost: cost }
    })
    if (lines.some((line, place) => line !== order.lines[place])) store.order.put({ ...order, lines })
  }
}

/**
 * Pieces that come to a row below zero are those that orders wait for: who has waited longest gets the first, and costs
 * what they have cost, however much the next ones do.
 */
export function costAwaited(store: Store, { id, qty }: StockFacts, come: readonly Purchase[]) {
  let owed = -Math.min(0, qty ?? 0)
  if (owed === 0) return
  const isAwaited = (order: OrderFacts) => order.stock_deducted && !order.ttn && orderPhase(order) !== 'done'
  const lines = store.order
    .all()
    .filter(isAwaited)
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
  const pieces = come.flatMap(({ unit_cost, qty }) => Array<number | null>(qty).fill(unit_cost))
  for (const { order, line } of lines) {
    const costs = pieces.splice(0, line.quantity).filter((cost) => cost !== null)
    const known = store.order.get(order)
    if (costs.length === 0 || !known) continue
    const unit_cost = roundedRate(sumOf(costs, (cost) => cost) / costs.length)
    store.order.put({ ...known, lines: known.lines.map((one) => (one.id === line.id ? { ...one, unit_cost } : one)) })
  }
}
