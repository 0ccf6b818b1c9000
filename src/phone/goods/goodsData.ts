import { sendJson } from '@/core/api/requests'
import type { PurchaseCurrency } from '@/stock/stock'
import '@/stock/stockContract'
import { tellKeptCards } from '@/stock/tellKeptCards'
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
  const expiry_rows = expires_at && [{ qty, expires_at, lot_code: null }]
  const result = await (expiry_rows
    ? sendJson('POST', '/api/master-stock/batch', { sku, qty, cost_price, currency, note, expiry_rows })
    : sendJson('POST', '/api/batches', purchase))
  tellKeptCards(result)
  await showMovedQty(sku, qty)
  void refreshGoods()
}
