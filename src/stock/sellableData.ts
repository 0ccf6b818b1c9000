import { useRead } from '@/core/api/reads'
import { readOnce } from '@/core/api/requests'
import type { SellableItem } from './stock'

const addressOf = (text: string, limit: number) =>
  `/api/master-stock/sellable?limit=${limit}&q=${encodeURIComponent(text)}`

/** The rows that fit a name, an article or a barcode; `null` asks nothing. The last ones stay until the next come. */
export const useSellable = (text: string | null, limit: number) =>
  useRead<{ items: SellableItem[] }>(text === null ? null : addressOf(text, limit), {
    keepPreviousData: true,
    revalidateOnFocus: false,
  })

export const findSellable = async (text: string, limit: number) =>
  (await readOnce<{ items: SellableItem[] }>(addressOf(text, limit))).items
