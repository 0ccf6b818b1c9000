import { askFirst, type Question } from '@/core/askFirst'
import { formatUah } from '@/core/format'
import { notMine } from '@/core/notMine'
import {
  type OfferId,
  PUBLISH_SELECTION_LIMIT,
  type SupplierFeedRecord,
  type SupplierOfferRecord,
  type Tying,
} from '../supplierFeed'

export const OFFERS_PER_PAGE = 50

/** By how many per cent the supplier's price last moved; null where there is nothing to compare with. */
export function priceChange({ price, prev_price }: Pick<SupplierOfferRecord, 'price' | 'prev_price'>) {
  if (price === null || !prev_price || price === prev_price) return null
  return { isUp: price > prev_price, percent: Math.abs(Math.round(((price - prev_price) * 100) / prev_price)) }
}

export const isPageChosen = (chosen: readonly OfferId[], page: readonly OfferId[]) =>
  page.length > 0 && page.every((id) => chosen.includes(id))

/** The header's box: takes the page's offers as far as the limit allows, or lets them all go. */
export function togglePage(chosen: readonly OfferId[], page: readonly OfferId[]): OfferId[] {
  if (isPageChosen(chosen, page)) return chosen.filter((id) => !page.includes(id))
  return [...new Set([...chosen, ...page])].slice(0, PUBLISH_SELECTION_LIMIT)
}

interface TiedGoods {
  sku: string
  /** The seller's own pieces. */
  qty: number | null | undefined
  /** Sold, and still to be sent. */
  to_send?: number
  /** What the price list makes of them. */
  target_qty: number
  /** What they cost so far; 0: they are not on sale. */
  price: number | null | undefined
  target_price: number | null
}
const MOST_NAMED = 8
/** The question before a supplier's count and price take the place of the seller's own; empty where they don't. */
export function tyingQuestion(
  goods: readonly TiedGoods[],
  { sync_qty, keeps_own_qty, sync_price }: Pick<SupplierFeedRecord, 'sync_qty' | 'keeps_own_qty' | 'sync_price'>,
): string {
  const isCounted = sync_qty && !keeps_own_qty
  const lines = goods.flatMap(({ sku, qty, target_qty, price, target_price }) => {
    const changes = [
      isCounted && (qty ?? 0) > 0 && qty !== target_qty && `у вас ${qty} шт, стане ${target_qty}`,
      sync_price &&
        target_price &&
        price !== 0 &&
        price !== target_price &&
        `ціна ${price ? `${formatUah(price)}, ` : ''}стане ${formatUah(target_price)}`,
    ].filter(Boolean)
    return changes.length > 0 ? `${sku}: ${changes.join('; ')}` : []
  })
  if (lines.length === 0) return ''
  const others = lines.length - MOST_NAMED
  const kept = [isCounted && 'залишок', sync_price && 'ціну на всіх майданчиках']
  return [
    ...lines.slice(0, MOST_NAMED),
    ...(others > 0 ? [`…та ще ${others}`] : []),
    '',
    `Далі ${kept.filter(Boolean).join(' і ')} вестиме прайс постачальника. Звʼязати?`,
  ].join('\n')
}

/** Also those that are sold and not sent yet; none where nobody counts. */
const piecesThere = ({ qty, to_send = 0 }: TiedGoods) => (typeof qty === 'number' ? qty + to_send : 0)
const isOnSale = ({ qty }: TiedGoods) => (qty ?? 0) > 0
const piecesText = (goods: TiedGoods) =>
  isOnSale(goods) ? `${goods.qty} шт` : `${piecesThere(goods)} шт продано й чекають відправки`
/** Only he knows whose pieces his marketplaces were told of so far. */
function ownPiecesQuestion(goods: readonly TiedGoods[]): Question {
  const named = goods.slice(0, MOST_NAMED).map((one) => `${one.sku}: ${piecesText(one)}`)
  const others = goods.length - named.length
  const outcome = goods.some(isOnSale)
    ? 'Якщо це його залишок, далі кількість вестиме лише прайс. Свої продаватимуться разом із тими, що є в нього.'
    : 'Якщо вони ще в нього, для цих замовлень їх треба буде купити.'
  return {
    title: 'Ці штуки лежать у постачальника?',
    text: `${named.join(', ')}${others > 0 ? ` та ще ${others}` : ''}. ${outcome}`,
    verb: 'Так, у постачальника',
    refusal: 'Ні, лежать у мене',
  }
}
/** What he has answered; nothing, where he would rather not tie them. */
export async function askBeforeTying(
  goods: readonly TiedGoods[],
  feed: SupplierFeedRecord,
): Promise<Tying | undefined> {
  const counted = feed.sync_qty && feed.keeps_own_qty ? goods.filter((one) => piecesThere(one) > 0) : []
  // Closing the question must take nothing from him.
  const owns_none = counted.length > 0 && (await askFirst(ownPiecesQuestion(counted)))
  const question = tyingQuestion(goods, owns_none ? { ...feed, keeps_own_qty: false } : feed)
  if (question && !confirm(question)) return undefined
  return owns_none ? { owns_none } : {}
}

type Syncing = Pick<SupplierFeedRecord, 'sync_qty' | 'sync_price'>
/** An offer that is linked or published decides the stock and the price of goods on sale: why this person may not do that. */
export const notMineToSell = ({ sync_qty, sync_price }: Syncing): string | null =>
  (sync_qty && notMine('stock_edit')) || (sync_price && notMine('prices')) || null
export const mayLink = (feed: Syncing) => notMineToSell(feed) === null
