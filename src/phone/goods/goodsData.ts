import { sendJson } from '@/core/api/requests'
import type { PurchaseCurrency } from '@/stock/stock'
import '@/stock/stockContract'
import { tellKeptCards } from '@/stock/tellKeptCards'
import { refreshGoods } from '../screen_kit/workData'
import { showMovedQty } from '../stock_tab/stockData'

interface Purchase {
  sku: string
  qty: number
  /** Null: not known to whoever takes the goods in. */
  unit_cost: number | null
  currency: PurchaseCurrency
  notes: string | null
  /** The orders on their way by which it came. */
  incoming?: number[]
}
/** `expires_at` is there for goods whose dates are kept, and for no others. */
export async function postBatch(purchase: Purchase, expires_at?: string) {
  const { unit_cost, notes, incoming, ...goods } = purchase
  const { sku, qty } = goods
  const expiry_rows = expires_at ? [{ qty, expires_at, lot_code: null }] : null
  // The shorter address needs a cost: 0 would count as what the goods have cost.
  const result = await (expiry_rows || unit_cost === null
    ? sendJson('POST', '/api/master-stock/batch', {
        ...goods,
        cost_price: unit_cost,
        note: notes,
        expiry_rows,
        incoming,
      })
    : sendJson('POST', '/api/batches', { ...goods, unit_cost, notes }))
  tellKeptCards(result)
  await showMovedQty(sku, qty)
  // The form closes over the new list: else the batch seems not to be there, and is added again.
  await refreshGoods()
}
