import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import type { KitComponent, KitList, SavedKit } from '../productKit'

const KITS = '/api/product-kits'

export const useKits = () => useRead<KitList>(KITS, { revalidateOnFocus: false })

export const readKit = async (sku: string) => (await readOnce<KitList>(KITS)).items.find((kit) => kit.sku === sku)

export async function saveKit(kit: { sku: string; components: KitComponent[] }, isNew: boolean) {
  const saved = await sendJson<SavedKit>(isNew ? 'POST' : 'PUT', KITS, kit)
  await refreshKeys(KITS)
  return saved
}

export async function deleteKit(sku: string) {
  await sendJson('DELETE', `${KITS}?sku=${encodeURIComponent(sku)}`)
  await refreshKeys(KITS)
}
