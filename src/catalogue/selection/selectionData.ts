import { at } from '@/core/api/contract'
import { refreshKeys } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import '../catalogueContract'

const SELECTION = '/api/products/selection'
const PAGE_SIZE = 100

/** An empty text filters nothing. */
export type SelectionFilters = Record<'shop_id' | 'marketplace' | 'q', string>

export const readSelectionKeys = async (filters: Partial<SelectionFilters> = {}) =>
  (await readOnce(at(SELECTION, { ...filters, keys_only: 1 }))).keys ?? []

export const loadSelectionPage = (filters: SelectionFilters, offset: number, isFirstAnswer: boolean) =>
  readOnce(at(SELECTION, { ...filters, limit: PAGE_SIZE, offset, counts: isFirstAnswer && 1 }))

const SHOWING_PRODUCTS = ['products', 'master-stock', 'stock', 'export', 'cross-marketplace', 'competitors']

export async function saveSelection(difference: { include: string[]; exclude: string[] }) {
  await sendJson('POST', SELECTION, difference)
  void refreshKeys(...SHOWING_PRODUCTS.map((family) => `/api/${family}`))
}
