import { at } from '@/core/api/contract'
import { thenRefreshed } from '@/core/api/freshReads'
import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { recordAt } from '@/core/api/sharedRecord'
import { decimalComma } from '@/core/format'
import type { ProductDimsRecord } from './stock'
import type { DimsChange } from './stockContract'
import './stockContract'

const NAMES = '/api/product-dims/names'
const dimsAddress = (sku: string) => at('/api/product-dims', { sku })

export const useProductDims = (sku: string) => useRead(dimsAddress(sku))
/** What waybills call the goods, by `normKey` of their articles. */
export const useTtnNames = () => useRead(NAMES)

const saveDims = (sku: string, change: DimsChange) => sendJson('PUT', '/api/product-dims', { sku, ...change })
export const saveTtnName = (sku: string, ttn_name: string) =>
  thenRefreshed(saveDims(sku, { ttn_name: ttn_name || null }), NAMES, dimsAddress(sku))

export const parcelTexts = (dims: ProductDimsRecord) => ({
  ttn_name: dims.ttn_name ?? '',
  weight_kg: decimalComma(dims.weight_kg ?? ''),
  length_cm: decimalComma(dims.length_cm ?? ''),
  width_cm: decimalComma(dims.width_cm ?? ''),
  height_cm: decimalComma(dims.height_cm ?? ''),
})
export type ParcelTexts = ReturnType<typeof parcelTexts>
export const parcelOf = (sku: string) => recordAt(dimsAddress(sku), parcelTexts, NAMES)
export function saveParcel(sku: string, { ttn_name, ...figures }: ParcelTexts) {
  const numbers = Object.entries(figures).map(([name, text]) => [name, text.replace(',', '.').trim() || null])
  return saveDims(sku, { ttn_name: ttn_name.trim() || null, ...Object.fromEntries(numbers) })
}
