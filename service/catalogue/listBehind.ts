import type { Store } from '../core/facts'
import { allArticlesOf } from '../stock/cardFacts'
import type { OfferFacts } from './feedFacts'

/** Also those that were linked to an earlier article of these goods. */
export const offersLinkedTo = (store: Store, sku: string): OfferFacts[] =>
  allArticlesOf(store, sku).flatMap((article) => store.supplierOffer.where('linked_sku', article))

/** The offer that these goods are linked to, whether or not its price list is read by itself. */
export function offerBehind(store: Store, sku: string) {
  const offers = offersLinkedTo(store, sku)
  const offer = offers.length > 1 ? offers.find(({ linked_sku }) => linked_sku === sku) : offers[0]
  const feed = offer && store.supplierFeed.get(offer.feed)
  return offer && feed ? { feed, offer } : undefined
}
/** The price list that keeps these goods in step. */
export function listBehind(store: Store, sku: string) {
  const behind = offerBehind(store, sku)
  return behind?.feed.enabled ? behind : undefined
}
