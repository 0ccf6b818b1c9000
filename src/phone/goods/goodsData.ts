import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { PriceRequest, PricingContext } from '@/products/pricing'
import type { PurchaseCurrency } from '@/stock/stock'
import '@/stock/stockContract'

import { refreshGoods } from '../screen_kit/workData'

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
export async function postBatch(purchase: Purchase) {
  await sendJson('POST', '/api/batches', purchase)
  void refreshGoods()
}
export async function removeBatch(id: number) {
  await sendJson('DELETE', `/api/batches/${id}`)
  await refreshGoods()
}
