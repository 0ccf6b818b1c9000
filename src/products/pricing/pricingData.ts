import { refreshKeys, rereadKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { PriceRequest, PricingContext } from '../pricing'

export const usePricingContext = (productId: number) =>
  useRead<PricingContext>(`/api/products/${productId}/pricing-context`, { dedupingInterval: 0 })

/** The list that shows the price which the marketplace has now. */
export const rereadPrices = () => rereadKeys('/api/master-stock')

export async function sendPrice(productId: number, request: PriceRequest) {
  const answer = await sendJson<{ error?: string } | null>('POST', `/api/products/${productId}/price`, request)
  if (answer?.error) throw new Error(answer.error)
  void refreshKeys('/api/products/', '/api/competitors/watch-list', '/api/me/setup-status')
}
