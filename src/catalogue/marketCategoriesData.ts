import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import './catalogueContract'
import type { CategoryRecord } from './marketCategories'

export const usePromGroups = (shopId: number | undefined) =>
  useRead(shopId ? at('/api/listing/prom-groups', { shop_id: shopId }) : null)

/** Gives the address at which categories are searched for a text. */
export type CategorySearch = (text: string) => string
export const promCategorySearch: CategorySearch = (text) => `/api/listing/prom-categories?q=${encodeURIComponent(text)}`

const LEAST_LETTERS = 2
export const useCategorySearch = (search: CategorySearch, text: string) =>
  useRead<{ items?: CategoryRecord[] }>(text.length >= LEAST_LETTERS ? search(text) : null, {
    revalidateOnFocus: false,
  })
