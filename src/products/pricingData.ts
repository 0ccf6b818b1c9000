import { at } from '@/core/api/contract'
import { refreshKeys, rereadKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { PriceRequest } from './pricing'
import './productsContract'

export const usePricingContext = (id: number) =>
  useRead(at('/api/products/:id/pricing-context', { id }), { dedupingInterval: 0 })

/** The list that shows the price which the marketplace has now. */
export const rereadPrices = () => rereadKeys('/api/master-stock')

export async function sendPrice(id: number, request: PriceRequest) {
  const { error } = await sendJson('POST', at('/api/products/:id/price', { id }), request)
  if (error) throw new Error(error)
  void refreshKeys('/api/products/', '/api/master-stock', '/api/competitors/watch-list', '/api/me/setup-status')
}
