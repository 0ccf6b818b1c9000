import { orderPhase } from '@/core/vocab/orderPhases'
import type { Store } from '../core/facts'
import { articleNow } from './cardFacts'
import { kitsWith } from './kitFacts'
import type { StockFacts } from './stockFacts'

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
