import { sendJson } from '@/core/api/requests'
import type { PurchaseCurrency } from '@/stock/stock'
import '@/stock/stockContract'
import { refreshGoods } from '../screen_kit/workData'
import { showMovedQty } from '../stock_tab/stockData'

interface Purchase {
  sku: string
  qty: number
  unit_cost: number
  currency: PurchaseCurrency
  notes: string | null
}
/** `expires_at` is there for goods whose dates are kept, and for no others. */
export async function postBatch(purchase: Purchase, expires_at?: string) {
  const { sku, qty, unit_cost: cost_price, currency, notes: note } = purchase
  if (expires_at) {
    const expiry_rows = [{ qty, expires_at, lot_code: null }]
    await sendJson('POST', '/api/master-stock/batch', { sku, qty, cost_price, currency, note, expiry_rows })
  } else await sendJson('POST', '/api/batches', purchase)
  await showMovedQty(sku, qty)
  void refreshGoods()
}
