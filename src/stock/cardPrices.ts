import { formatUah, toHundredths } from '@/core/format'
import { channelsOfShop, type ShopRecord } from '@/core/shop'
import { CHANNELS, channelLabel, isMarketplace } from '@/core/vocab/channels'
import type { CardDiscount, CardKey, MarketplaceCardRecord } from './stock'

/** The channels whose cards take a price from the stock row. */
const takesPrice = (marketplace: string) => isMarketplace(marketplace) || marketplace === 'manual'

export const priceableCards = (cards: readonly MarketplaceCardRecord[] = []) =>
  cards.filter((card) => takesPrice(card.marketplace) && card.shop_id && card.product_id)

/** Whether the marketplace reads counts and prices from the seller's file of goods alone, at its own pace. */
export const isFedByFile = (marketplace: string) => marketplace === 'epicentr'

/** Why a card takes no price together with the others. A marketplace may have moved to another ФОП, and its cards with it. */
export function priceLock(
  { marketplace, promo_new_price, shop_id }: MarketplaceCardRecord,
  shops: readonly ShopRecord[] = [],
): string | null {
  const shop = shops.find(({ id }) => id === shop_id)
  if (shop && isMarketplace(marketplace) && !channelsOfShop(shop).some((key) => key === marketplace))
    return `${channelLabel(marketplace)}: цей ФОП відключено від майданчика`
  return marketplace === 'kasta' && typeof promo_new_price === 'number'
    ? 'На Kasta діє акційна ціна — змініть ціну в картці'
    : null
}

/** The price before Prom's running discount that leaves the buyer `price`. */
export function promBasePrice(
  {
    marketplace,
    discount_active,
    discount,
  }: Pick<MarketplaceCardRecord, 'marketplace' | 'discount_active' | 'discount'>,
  price: number,
): number | null {
  if (marketplace !== 'prom' || !discount_active || !discount || !(price > 0)) return null
  const { type, value } = discount
  if (type === 'percent') return value > 0 && value < 100 ? toHundredths(price / (1 - value / 100)) : null
  return type === 'amount' ? toHundredths(price + value) : null
}

export function discountLabel(discount: CardDiscount | null): string | null {
  if (!discount) return null
  return discount.type === 'percent'
    ? `−${discount.value}%`
    : formatUah(-discount.value, { unit: 'грн', digits: 'exact' })
}

/** The card's page in the seller's cabinet, where its marketplace has one. */
export function cabinetLink({ marketplace, product_id }: CardKey): string | undefined {
  if (!product_id) return undefined
  if (marketplace === 'prom') return `${CHANNELS.prom.cabinet}/cms/product/edit/${product_id}`
  return marketplace === 'rozetka' ? `${CHANNELS.rozetka.cabinet}/main/products/all/${product_id}/` : undefined
}
