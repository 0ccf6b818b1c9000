import { matches } from '@/core/search'
import { useDebounced } from '@/core/useDebounced'
import { useSellable } from '@/stock/sellableData'
import { type Offer, suggestItems } from './manualOrder'

const STOCK_ROWS = 30
export const NO_SUCH_GOODS = 'Нічого не знайдено. Спробуйте інше слово з назви або артикул.'

/** What a typed text may mean: the catalogue tells it at once, the stock a moment later. */
export function useItemSuggestions(
  { catalogue, ofStock }: Offer,
  text: string,
  shopId: number | undefined,
  limits?: Parameters<typeof suggestItems>[3],
) {
  const asked = useDebounced(text.trim())
  const { data, error, isLoading } = useSellable(asked, STOCK_ROWS, { shopId })
  /** The stock's rows are still those of an earlier text. */
  const isStockStale = isLoading || asked !== text.trim()
  const rows = error ? [] : (data?.items ?? [])
  const fitting = isStockStale ? rows.filter(({ name, sku }) => matches(text, name, sku)) : rows
  const suggestions = suggestItems(text, catalogue, ofStock(fitting), limits)
  const isNothingFound = asked.length > 2 && !isStockStale && !error && suggestions.length === 0
  return { suggestions, isStockStale, isNothingFound }
}
