import { DISCOUNT_ENDING_DAYS } from '@/stock/stock'
import { kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import type { ListingFacts } from './cardFacts'
import { discountDaysLeft, offeredQty } from './rowViews'

/** Prom's discounts on goods in stock that are over, or will be within days. */
export function endingDiscounts(store: Store, now: Date): ListingFacts[] {
  const today = kyivDay(now)
  return store.listing.where('marketplace', 'prom').filter((card) => {
    const days = discountDaysLeft(store, card, today)
    return days !== null && days <= DISCOUNT_ENDING_DAYS && (offeredQty(store, card.sku, [card]) ?? 0) > 0
  })
}
