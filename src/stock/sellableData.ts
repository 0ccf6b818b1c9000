import { searchedAt } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { ofShop, readOnce } from '@/core/api/requests'
import { dotted } from '@/core/format'
import type { SellableItem } from './stock'
import './stockContract'

const addressOf = (q: string, limit: number) => searchedAt('/api/master-stock/sellable', { limit, q })

/**
 * The rows that fit a name, an article or a barcode, at the prices of the ФОП that sells them; `null` asks nothing. The
 * last ones stay until the next come.
 */
export const useSellable = (
  text: string | null,
  limit: number,
  options: { shopId?: number; revalidateOnFocus?: true } = {},
) =>
  useRead(text === null ? null : addressOf(text, limit), {
    keepPreviousData: true,
    revalidateOnFocus: false,
    ...options,
  })

export const findSellable = async (text: string, limit: number, shopId: number | undefined, signal?: AbortSignal) =>
  (await readOnce(addressOf(text, limit), { headers: ofShop(shopId), signal })).items

/**
 * A suggestion under a field. Browsers hide one that does not hold the typed text letter by letter, and words are found
 * in any order: there it is said once more.
 */
export function sellableText({ sku, name, qty }: Pick<SellableItem, 'sku' | 'name' | 'qty'>, typed: string) {
  const text = `${name ?? ''} · ${qty ?? 0} шт`
  const isShown = [sku, text].some((one) => one.toLowerCase().includes(typed.toLowerCase()))
  return dotted(text, !isShown && typed)
}
