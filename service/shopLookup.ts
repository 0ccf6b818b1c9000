import type { ShopRecord } from '@/core/shop'
import type { Store } from './facts'
import type { Collection } from './store'

/** A ФОП of the account, for what its orders show of it. */
export const shopOf = (store: Store, id: number | null | undefined): Readonly<ShopRecord> | undefined =>
  id ? shopsOf(store).get(id) : undefined

const shopsOf = (store: Store) => (store as unknown as { shop: Collection<ShopRecord> }).shop

/** The ФОПи behind the demo orders, until they bring their own records. */
export function seedShops(store: Store, names: readonly string[]) {
  const shops = shopsOf(store)
  for (const [position, name] of names.entries())
    if (!shops.get(position + 1)) shops.put({ id: position + 1, name, is_active: true } as ShopRecord)
}
