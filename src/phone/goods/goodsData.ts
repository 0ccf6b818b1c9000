import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { PriceRequest, PricingContext } from '@/products/pricing'
import type { PurchaseCurrency } from '@/stock/stock'
import '@/stock/stockContract'

import { refreshGoods } from '../screen_kit/workData'
import { showMovedQty } from '../stock_tab/stockData'

export const usePricingContext = (productId: number) =>
  useRead<PricingContext>(`/api/products/${productId}/pricing-context`).data

export async function savePrice(productId: number, request: PriceRequest) {
  // A marketplace's refusal comes as a good answer.
  const { error } = await sendJson<{ error?: string }>('POST', `/api/products/${productId}/price`, request)
  if (error) throw new Error(error)
  void refreshGoods()
}

export const useSkuBatches = (sku: string) => useRead(at('/api/batches', { sku }))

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
export async function removeBatch(id: number) {
  await sendJson('DELETE', `/api/batches/${id}`)
  await refreshGoods()
}
