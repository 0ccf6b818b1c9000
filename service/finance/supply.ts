import { normKey } from '@/core/format'
import { isOwnCard, type ListingFacts } from '../stock/cardFacts'
import { dailyPace, daysOfStock } from '../stock/pace'
import { isStockShared } from '../stock/places'
import { offeredQty } from '../stock/rowViews'
import { isShown, type ReportCall } from './reportScope'
import { groupBy } from './sums'

export type SupplyCall = Omit<ReportCall, 'user'>

/**
 * How much these cards of one article can sell, and how many of its pieces go in a day. One stock is emptied by all
 * channels; cards that count by themselves sell out each at its marketplace's own pace.
 */
export function supplyReader(call: SupplyCall, days?: number) {
  const { store, now } = call
  const isShared = isStockShared(store)
  const paces = new Map<string | undefined, ReturnType<typeof dailyPace>>()
  function paceAt(marketplace: string | undefined) {
    const known =
      paces.get(marketplace) ?? dailyPace(store, now, days, marketplace ? isShown(call, marketplace) : undefined)
    paces.set(marketplace, known)
    return known
  }
  return (sku: string, cards: readonly ListingFacts[]) => {
    const card = isShared ? undefined : cards.find((one) => !isOwnCard(one))
    return { qty: offeredQty(store, sku, cards), pace: paceAt(card?.marketplace).get(normKey(sku)) ?? 0 }
  }
}

/** Where cards count by themselves, the marketplace that sells out first speaks for its article. */
export function scarcestSupply(call: SupplyCall, days?: number) {
  const supplyOf = supplyReader(call, days)
  const isShared = isStockShared(call.store)
  return (sku: string, cards: readonly ListingFacts[]) => {
    const isOnePlace = isShared || cards.length === 0
    const places = isOnePlace ? [cards] : [...groupBy(cards, (card) => card.marketplace).values()]
    const lasts = ({ qty, pace }: ReturnType<typeof supplyOf>) => daysOfStock(qty, pace) ?? Number.POSITIVE_INFINITY
    return places
      .map((own) => ({ card: own[0], ...supplyOf(sku, own) }))
      .reduce((one, other) => (lasts(other) < lasts(one) ? other : one))
  }
}
