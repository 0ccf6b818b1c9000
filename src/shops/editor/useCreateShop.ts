import { useRef } from 'react'
import { isUnanswered, useKnown } from '@/core/api'
import type { ShopRecord } from '@/core/shop'
import { createShop, readShops, type ShopFields, saveShopFields } from '../shopsData'

/** Creates the editor's shop, and never a second one: after a lost answer the next try looks first whether it is there. */
export function useCreateShop() {
  const shops = useKnown<{ shops: ShopRecord[] }>('/api/shops')?.shops
  /** What was asked for without an answer, and the shops that were there before. */
  const lost = useRef<{ name?: string; before: readonly ShopRecord[] }>(undefined)

  return async (fields: ShopFields, parentId: string): Promise<ShopRecord | undefined> => {
    const { name, before } = lost.current ?? {}
    const made =
      before && (await readShops()).find((shop) => shop.name === name && !before.some(({ id }) => id === shop.id))
    if (made) {
      await saveShopFields(made.id, fields)
      return made
    }
    try {
      return (await createShop(parentId ? { ...fields, same_fop_as: Number(parentId) } : fields)).shop
    } catch (problem) {
      if (isUnanswered(problem) && shops) lost.current = { name: fields.name, before: shops }
      throw problem
    }
  }
}
