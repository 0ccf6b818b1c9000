import { normKey } from '@/core/format'
import { matcher } from '@/core/search'
import { isNoSkuKey, ownSku } from '@/stock/stock'
import type { Store } from '../core/facts'
import type { RouteCall } from '../core/route'
import { articleNow, cardsOf, codedArticle } from './cardFacts'
import { qtyToSell } from './places'
import { soldAs } from './rowViews'
import { type StockFacts, visibleRows } from './stockFacts'

const alphabet = new Intl.Collator('uk', { numeric: true })

/** False for an article whose goods count under another by now. */
export const isPresent = (store: Store, { id }: StockFacts) => articleNow(store, id) === id
/** Asked with what can be sold: a row's own `qty` lacks what the supplier has. */
export const isInStock = ({ qty }: { qty: number | null; listed_qty?: never }) => qty === null || qty > 0

/** What a scanned code or a whole article stands for today. */
const articleMeant = (store: Store, text: string) => normKey(articleNow(store, codedArticle(store, text) ?? text))

/**
 * Which rows a search names, and which it finds. A part of the key that goods without an article have here finds nothing: a
 * scanned number would sell them.
 */
export function rowFinder(store: Store, search: string) {
  const meant = articleMeant(store, search)
  const fits = matcher(search)
  const isNamed = (sku: string) => normKey(sku) === meant
  const isFound = (row: StockFacts) =>
    isNamed(row.id) ||
    fits(
      ownSku(row.id),
      row.name,
      row.name_ru,
      row.ttn_name,
      // An order calls them what its marketplace does, and each ФОП what its own product is called: mostly what the row is.
      ...cardsOf(store, row.id).flatMap(({ orig_sku, name, name_ru }) => [
        orig_sku,
        name === row.name ? '' : name,
        name_ru,
      ]),
    )
  return { isNamed, isFound }
}

/**
 * The goods that a sale or a paper may name, as the ФОП that sells calls and prices them. A scanned code or a whole
 * article comes first, then what is in stock; goods without an article come last.
 */
export function goodsToSell({ store, user, shopId, now }: RouteCall<unknown, unknown>, q: string, most: number) {
  const { isNamed, isFound } = rowFinder(store, q)
  const rank = ({ row, qty }: { row: StockFacts; qty: number | null }) =>
    isNamed(row.id) ? 0 : isNoSkuKey(row.id) ? 3 : isInStock({ qty }) ? 1 : 2
  return visibleRows(store)
    .filter((row) => isPresent(store, row) && (!q || isFound(row)))
    .map((row) => ({ row, qty: qtyToSell(store, row) }))
    .sort((a, b) => rank(a) - rank(b) || alphabet.compare(a.row.name, b.row.name))
    .slice(0, most)
    .map(({ row, qty }) => ({ row, qty, ...soldAs(store, row, now, { shopId, user }) }))
}
