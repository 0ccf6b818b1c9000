import { orderStage } from '@/core/vocab/orderPhases'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'

/** What orders have taken from a row, and lies on the shelf until their parcels leave: whoever counts there finds it. */
export function piecesToSend(store: Store, sku: string): number {
  const taken = new Map<number, number>()
  for (const { order, delta } of store.ledger.where('sku', sku))
    if (order !== undefined) taken.set(order, (taken.get(order) ?? 0) - delta)
  return sumOf([...taken], ([id, pieces]) => {
    const order = pieces > 0 ? store.order.get(id) : undefined
    return order?.stock_deducted && ['new', 'working'].includes(orderStage(order)) ? pieces : 0
  })
}
