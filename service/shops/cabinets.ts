import { CONNECTED_KEYS, type ConnectedKey } from '@/core/vocab/channels'
import type { Store } from '../core/facts'
import { refuse } from '../core/refusal'
import { hashOf } from '../core/secrets'
import { endedKeyText } from './endedKeys'
import { WORKING_KEYS } from './seed'
import { disconnectedText, isSynced, type ShopFacts, secretOf } from './shopFacts'

declare module '../core/facts' {
  interface Facts {
    /** By its print: a cabinet or site whose orders are here already, with the shop that has them. */
    formerSource: { id: string; shop_id: number }
  }
}

const addressOf = (address: string | null) => (address ?? '').toLowerCase().replace(/^https?:\/\/|\/+$/g, '')
export const SITES: Partial<Record<ConnectedKey, (shop: ShopFacts) => string>> = {
  woocommerce: ({ woo_store_url }) => addressOf(woo_store_url),
  magento: ({ magento_url }) => addressOf(magento_url),
  horoshop: ({ horoshop_domain }) => addressOf(horoshop_domain),
}
const keyNameOf = (marketplace: ConnectedKey) => `${marketplace}_api_token` as keyof typeof WORKING_KEYS
/** What a shop's orders of this channel come from: the key of a marketplace's cabinet, or the address of a site. */
export function sourceOf(shop: ShopFacts | null, marketplace: ConnectedKey): string | null {
  if (!shop || !isSynced(shop, marketplace)) return null
  return SITES[marketplace]?.(shop) ?? secretOf(shop, keyNameOf(marketplace))
}
/** Nobody knows the keys that the demo shops begin with: to whoever plays with them, the one of the docs is their cabinet's. */
const isOfDemo = (marketplace: ConnectedKey, source: string) => !SITES[marketplace] && source.startsWith('demo-')
export const printOf = (marketplace: ConnectedKey, source: string) =>
  hashOf(`${marketplace} ${isOfDemo(marketplace, source) ? WORKING_KEYS[keyNameOf(marketplace)] : source}`)

interface Place {
  shop_id: number
  marketplace: string
}
/** Where the next order like this one comes: its cabinet may have moved to another ФОП, which has none of its own yet. */
export function receivingShop(store: Store, { shop_id, marketplace }: Place) {
  if (isSynced(store.shop.get(shop_id), marketplace)) return shop_id
  const key = CONNECTED_KEYS.find((one) => one === marketplace)
  if (!key) return
  return store.shop.all().find((shop) => {
    const source = sourceOf(shop, key)
    // A demo shop that still has its first key has its own cabinet.
    return (
      source !== null && !isOfDemo(key, source) && store.formerSource.get(printOf(key, source))?.shop_id === shop_id
    )
  })?.id
}
/** Through whose keys the order's channel hears of it. */
export const tellingShop = (store: Store, order: Place): number => receivingShop(store, order) ?? order.shop_id
/** Why a marketplace or site of this very shop takes nothing now. */
export const shopUnheardText = (store: Store, { shop_id, marketplace }: Place): string | null =>
  disconnectedText(store.shop.get(shop_id), marketplace) ?? endedKeyText(store, shop_id, marketplace)
/** Why the order's channel takes nothing now. */
export const unheardText = (store: Store, order: Place): string | null =>
  shopUnheardText(store, { ...order, shop_id: tellingShop(store, order) })
export function refuseUnheard(store: Store, order: Place) {
  const text = unheardText(store, order)
  if (text) refuse(409, text)
}
