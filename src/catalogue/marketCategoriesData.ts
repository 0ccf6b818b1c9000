import { type At, at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import './catalogueContract'

export const usePromGroups = (shopId: number | undefined) =>
  useRead(shopId ? at('/api/listing/prom-groups', { shop_id: shopId }) : null)

/** Gives the address at which categories are searched for a text. */
export type CategorySearch = (
  text: string,
) => At<
  | '/api/listing/prom-categories'
  | '/api/listing/drafts/rozetka-category/search'
  | '/api/suppliers/rozetka-categories/search'
>
export const promCategorySearch: CategorySearch = (q) => at('/api/listing/prom-categories', { q })

const LEAST_LETTERS = 2
export const useCategorySearch = (search: CategorySearch, text: string) =>
  useRead(text.length >= LEAST_LETTERS ? search(text) : null, {
    revalidateOnFocus: false,
  })
