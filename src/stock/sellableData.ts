import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { readOnce } from '@/core/api/requests'
import './stockContract'

const addressOf = (q: string, limit: number) => at('/api/master-stock/sellable', { limit, q })

/** The rows that fit a name, an article or a barcode; `null` asks nothing. The last ones stay until the next come. */
export const useSellable = (text: string | null, limit: number) =>
  useRead(text === null ? null : addressOf(text, limit), {
    keepPreviousData: true,
    revalidateOnFocus: false,
  })

export const findSellable = async (text: string, limit: number) => (await readOnce(addressOf(text, limit))).items
