import { at } from '@/core/api/contract'
import { rereadKeys } from '@/core/api/freshReads'
import { useRead } from '@/core/api/reads'
import { ofShop, sendJson } from '@/core/api/requests'
import { canSeeCosts, isFieldHidden } from '@/core/rights'
import type { ListedCard } from '@/stock/stock'
import type { PriceRequest } from './pricing'
import './productsContract'

// The addresses name no ФОП: without its own header, a card would be looked for in the one that is chosen.
export function usePricingContext({ shop_id, product_id: id }: ListedCard) {
  const read = useRead(at('/api/products/:id/pricing-context', { id }), { dedupingInterval: 0, shopId: shop_id })
  // Also where the server sends them.
  const isOpen = canSeeCosts() && !isFieldHidden('commission')
  return isOpen || !read.data ? read : { ...read, data: { cost_price: null, commission_pct: null } }
}

/** The list that shows the price which the marketplace has now. */
export const rereadPrices = () => rereadKeys('/api/master-stock')

export async function sendPrice({ shop_id, product_id: id }: ListedCard, request: PriceRequest) {
  const address = at('/api/products/:id/price', { id })
  const { error } = await sendJson('POST', address, request, { headers: ofShop(shop_id) })
  if (error) throw new Error(error)
}
