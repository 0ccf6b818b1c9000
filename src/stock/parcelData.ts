import { at } from '@/core/api/contract'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import type { DimsChange } from './stockContract'
import './stockContract'

const NAMES = '/api/product-dims/names'
const dimsAddress = (sku: string) => at('/api/product-dims', { sku })

export const useProductDims = (sku: string) => useRead(dimsAddress(sku))
export const readProductDims = (sku: string) => readOnce(dimsAddress(sku))
/** What waybills call the goods, by `normKey` of their articles. */
export const useTtnNames = () => useRead(NAMES)

export async function saveProductDims(sku: string, change: DimsChange) {
  const saved = await sendJson('PUT', '/api/product-dims', { sku, ...change })
  await Promise.all([setRead(dimsAddress(sku), { ...saved, sku }), refreshKeys(NAMES)])
}
