import { canDo } from '@/core/rights'
import {
  type OfferId,
  PUBLISH_SELECTION_LIMIT,
  type SupplierFeedRecord,
  type SupplierOfferRecord,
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

/** A linked offer decides the stock and the price of goods on sale. */
export const mayLink = ({ sync_qty, sync_price }: Pick<SupplierFeedRecord, 'sync_qty' | 'sync_price'>) =>
  (!sync_qty || canDo('stock_edit')) && (!sync_price || canDo('prices'))
