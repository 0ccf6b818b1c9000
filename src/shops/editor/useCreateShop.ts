import { useRef } from 'react'
import { isUnanswered, useKnown } from '@/core/api'
import type { ShopRecord } from '@/core/shop'
import { createShop, readShops, type ShopFields, saveShopFields } from '../shopsData'

/** Creates the editor's shop, and never a second one: after a lost answer the next try looks first whether it is there. */
export function useCreateShop() {
  const shops = useKnown<{ shops: ShopRecord[] }>('/api/shops')?.shops
  const before = useRef<readonly ShopRecord[]>(undefined)

  return async (fields: ShopFields, parentId: string): Promise<ShopRecord | undefined> => {
    const known = before.current
    const made = known && (await readShops()).find(({ id }) => !known.some((shop) => shop.id === id))
    if (made) {
      await saveShopFields(made.id, fields)
      return made
    }
    try {
      return (await createShop(parentId ? { ...fields, same_fop_as: Number(parentId) } : fields)).shop
    } catch (problem) {
      if (isUnanswered(problem)) before.current = shops
      throw problem
    }
  }
}
