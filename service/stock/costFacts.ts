import { isNoSkuKey, skuOrName } from '@/stock/stock'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { roundedRate } from '../core/money'
import { refuse } from '../core/refusal'
import { activeBatches, pricedBatches } from './batchFacts'
import { setCost } from './purchases'
import { hasCostOfParts, type StockFacts } from './stockFacts'

/** What follows from batches or components is no one's to enter. */
export function refuseCost(store: Store, row: StockFacts, cost: number | null) {
  if (hasCostOfParts(store, row.id)) refuse(409, `${row.id} — це комплект: його собівартість рахується зі складових`)
  if (cost === null && pricedBatches(row.batches).length > 0)
    refuse(409, 'Собівартість цього товару рахується з його партій')
}

/** Somebody says what a piece costs; nothing, or 0, takes the cost away. */
export function enterCost(store: Store, row: StockFacts, cost: number | null, at: string): number | null {
  const cost_price = roundedRate(cost ?? 0) || null
  if (isNoSkuKey(row.id)) refuse(400, 'Товару без артикулу собівартість вказати не можна')
  const isKnown =
    row.cost_price === cost_price && activeBatches(row.batches).every((one) => one.unit_cost === cost_price)
  if (isKnown) return cost_price
  refuseCost(store, row, cost_price)
  setCost(store, row.id, cost_price, at)
  logAction(
    store,
    'stock',
    `${skuOrName(row.id, row)}: ${cost_price === null ? 'прибрано' : 'змінено'} собівартість`,
    at,
  )
  return cost_price
}
