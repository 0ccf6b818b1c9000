import { errorText } from '@/core/api/failures'
import { decimalComma, normKey } from '@/core/format'
import { withLatinTwins } from '@/core/search'
import { useDebounced } from '@/core/useDebounced'
import { addBatch } from '@/stock/batchData'
import { useSellable } from '@/stock/sellableData'
import type { SellableItem } from '@/stock/stock'
import { readQty, useStockSearch } from '@/stock/stockData'

const asSeen = (sku: string) => withLatinTwins(normKey(sku))

/** What lies in stock already under the article that a new product or size names; `null` asks nothing. */
export function useKnownGoods(article: string | null): SellableItem | undefined {
  const sku = article?.trim() || null
  const [item] = useSellable(useDebounced(sku), 1).data?.items ?? []
  const isThere = item && sku && asSeen(item.sku) === asSeen(sku) && !item.is_counted_apart && (item.qty ?? 0) > 0
  return isThere ? item : undefined
}

/** Sold pieces of an article that lie on the shelf still: whoever counts there finds them too. */
export const useToSend = (sku: string): number =>
  useStockSearch(sku).data?.items.find((row) => normKey(row.sku) === normKey(sku))?.to_send_qty ?? 0

/** They have been counted: what is typed for a further product of them would change everybody's. */
export function knownFigure(known: SellableItem | undefined, name: string) {
  const figure = name === 'qty' || name === 'cost_price' ? known?.[name] : null
  return figure ? { value: decimalComma(figure), disabled: true, title: 'Ці товари вже на Складі' } : undefined
}

export const knownText = ({ qty }: SellableItem) =>
  `Товар із цим артикулом уже на Складі. Залишок у нього спільний: ${qty} шт.`

/** A product has got the article of goods that lie there already: its pieces come to them, unless the server has seen to it. */
export async function addMetPieces({ sku, qty }: SellableItem, pieces: number, note: string, cost: number | null) {
  try {
    if ((await readQty(sku)) !== qty) return
    const terms = { currency: 'UAH', exchange_rate: null, expiry_rows: null } as const
    await addBatch({ sku, qty: pieces, cost_price: cost || null, note, ...terms })
  } catch (problem) {
    throw new Error(`Артикул змінено, але ${pieces} шт не додано. Додайте їх на Складі («+»): ${errorText(problem)}`)
  }
}
