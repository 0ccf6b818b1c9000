import { CHANNEL_KEYS } from '@/core/vocab/channels'
import type { Store } from '../core/facts'
import { type ShopFacts, shopRecord } from '../shops/shopFacts'
import { fail } from './keyRoute'

/** The ФОПи that a key reaches. */
export const activeShops = (store: Store): ShopFacts[] =>
  store.shop
    .all()
    .filter(({ is_active }) => is_active !== false)
    .sort((one, other) => one.id - other.id)

export const askedShop = (store: Store, id: number): ShopFacts =>
  activeShops(store).find((shop) => shop.id === id) ?? fail(404, 'shop_not_found', 'ФОП не знайдено')

/** Own sales need no connection. */
export function channelsOf(shop: ShopFacts) {
  const record = shopRecord(shop)
  return CHANNEL_KEYS.filter((key) => key === 'manual' || record[`has_${key}`])
}
