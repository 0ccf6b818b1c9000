import { isNoSkuKey } from '@/stock/stock'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { refuse } from '../core/refusal'
import { activeBatches, pricedBatches } from './batchFacts'
import { type StockFacts, setCost } from './stockFacts'

/** Somebody says what a piece costs; nothing, or 0, takes the cost away. */
export function enterCost(store: Store, row: StockFacts, cost: number | null, at: string): number | null {
  const cost_price = rounded(cost ?? 0) || null
  if (isNoSkuKey(row.id)) refuse(400, 'Товару без артикулу собівартість вказати не можна')
  if (cost_price === null && pricedBatches(row.batches).length > 0)
    refuse(409, 'Собівартість цього товару рахується з його партій')
  const isKnown =
    row.cost_price === cost_price && activeBatches(row.batches).every((one) => one.unit_cost === cost_price)
  if (isKnown) return cost_price
  setCost(store, row.id, cost_price)
  logAction(store, 'stock', `${row.id}: ${cost_price === null ? 'прибрано' : 'змінено'} собівартість`, at)
  return cost_price
}
