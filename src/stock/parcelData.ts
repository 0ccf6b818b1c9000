import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import type { ProductDimsRecord } from './stock'

const NAMES = '/api/product-dims/names'
const dimsAddress = (sku: string) => `/api/product-dims?sku=${encodeURIComponent(sku)}`

export const useProductDims = (sku: string) => useRead<ProductDimsRecord>(dimsAddress(sku))
export const readProductDims = (sku: string) => readOnce<ProductDimsRecord>(dimsAddress(sku))
/** What waybills call the goods, by `normKey` of their articles. */
export const useTtnNames = () => useRead<{ items: Record<string, string> }>(NAMES)

/** The numbers go as text; what is left out stays as it is. */
export type DimsChange = Partial<Record<Exclude<keyof ProductDimsRecord, 'sku'>, string | null>>

export async function saveProductDims(sku: string, change: DimsChange) {
  const saved = await sendJson<ProductDimsRecord>('PUT', '/api/product-dims', { sku, ...change })
  await Promise.all([setRead(dimsAddress(sku), { ...saved, sku }), refreshKeys(NAMES)])
}
