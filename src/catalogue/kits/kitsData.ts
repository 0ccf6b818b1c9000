import { at } from '@/core/api/contract'
import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import '../catalogueContract'
import type { KitComponent } from '../productKit'

const KITS = '/api/product-kits'

export const useKits = () => useRead(KITS, { revalidateOnFocus: false })

export const readKit = async (sku: string) => (await readOnce(KITS)).items.find((kit) => kit.sku === sku)

export async function saveKit(kit: { sku: string; components: KitComponent[] }, isNew: boolean) {
  const saved = await sendJson(isNew ? 'POST' : 'PUT', KITS, kit)
  await refreshKeys(KITS)
  return { ...saved, sku: saved.sku || kit.sku }
}

export async function deleteKit(sku: string) {
  await sendJson('DELETE', at(KITS, { sku }))
  await refreshKeys(KITS)
}
