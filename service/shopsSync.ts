import type { Store } from './facts'
import { type ShopFacts, shopRecord } from './shops'

const MARKETPLACES = ['prom', 'rozetka', 'epicentr', 'kasta', 'woocommerce', 'magento', 'horoshop'] as const
type Marketplace = (typeof MARKETPLACES)[number]

/** The first load of a marketplace's orders and products, from the moment it was connected. */
interface FirstSyncFacts {
  id: string
  shop_id: number
  marketplace: Marketplace
  started_at: string
}
declare module './facts' {
  interface Facts {
    firstSync: FirstSyncFacts
  }
}

/** Starts a first load for each marketplace that this change has connected. */
export function startFirstSync(store: Store, before: ShopFacts | null, shop: ShopFacts, now: Date) {
  const had = before && shopRecord(before)
  const has = shopRecord(shop)
  for (const marketplace of MARKETPLACES) {
    const id = `${shop.id} ${marketplace}`
    if (!has[`has_${marketplace}`] || had?.[`has_${marketplace}`] || store.firstSync.get(id)) continue
    store.firstSync.put({ id, shop_id: shop.id, marketplace, started_at: now.toISOString() })
  }
}
