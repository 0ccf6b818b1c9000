/*
 * Holds the requests behind the publishing dialog: category suggestions, then one write for each
 * marketplace. The writes pass through a shared step that waits for the answer, refreshes the
 * supplier feeds and fills gaps in the result. Failures are not caught here; they reach the caller
 * as rejections.
 */
import { at } from '@/core/api/contract'
import { rereadKeys } from '@/core/api/freshReads'
import { refreshKeys } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { FEEDS, OUTFEEDS, refreshFeeds } from '../feeds/feedsData'
import type { CategoryMatchRecord } from '../marketCategories'
import type { OfferId, PublishResultRecord } from '../supplierFeed'

/** The offers that are being published. */
export interface ChosenOffers {
  feedId: number
  /**
   * Keep the same array between renders. The effect that asks for categories depends on it, and a
   * new array would drop the answer on its way and ask again.
   */
  offerIds: readonly OfferId[]
}
export type CategoryMarket = 'prom' | 'rozetka'

/**
 * Takes the shop first and the typed text later, and builds just the address; the picker gets it
 * as its search.
 */
export const rozetkaCategorySearch = (shopId: number) => (text: string) =>
  at('/api/suppliers/rozetka-categories/search', { shop_id: shopId, q: text })

export async function suggestCategories(market: CategoryMarket, { feedId, offerIds }: ChosenOffers, shop_id: number) {
  const address = at(`/api/suppliers/feeds/:id/${market}-categories`, { id: feedId })
  const answer = await sendJson('POST', address, { offer_ids: offerIds, shop_id })
  // An empty list counts as an answer, so the tab leaves its loading state even when no categories
  // came back.
  return answer.categories ?? []
}

/** Each offer tells whether it is on its way. */
export const rereadOffers = () => rereadKeys(FEEDS)

async function published({ offerIds }: ChosenOffers, sent: Promise<Partial<PublishResultRecord>>) {
  // The request is already under way when it gets here. If it fails, nothing below runs and no
  // feeds are refreshed.
  const result = await sent
  void refreshFeeds()
  // Without a word of how many, all of them were taken.
  return { ...result, count: result.count ?? offerIds.length, skipped: result.skipped ?? [] }
}

/** The row of offers without a category goes under the empty key. */
const categoryMap = <T>(
  rows: readonly CategoryMatchRecord[],
  choiceOf: (row: CategoryMatchRecord) => T | null | undefined,
): Record<string, T> =>
  Object.fromEntries(
    rows.flatMap((row) => {
      // A row without a choice is left out of the map. Cups with Prom category 7 and another row
      // with none give a map with Cups alone.
      const choice = choiceOf(row)
      return choice ? [[row.category ?? '', choice]] : []
    }),
  )

export const publishToProm = (
  offers: ChosenOffers,
  place: { shop_id: number; group_id: number },
  rows: readonly CategoryMatchRecord[],
) =>
  published(
    offers,
    sendJson('POST', at('/api/suppliers/feeds/:id/publish-prom', { id: offers.feedId }), {
      offer_ids: offers.offerIds,
      ...place,
      category_map: categoryMap(rows, (row) => row.prom?.id),
    }),
  )

/**
 * Rozetka gets the whole category record for each row, where Prom gets the id alone.
 */
export const createOnRozetka = (offers: ChosenOffers, shop_id: number, rows: readonly CategoryMatchRecord[]) =>
  published(
    offers,
    sendJson('POST', at('/api/suppliers/feeds/:id/rozetka', { id: offers.feedId }), {
      offer_ids: offers.offerIds,
      shop_id,
      category_map: categoryMap(rows, (row) => row.rozetka),
    }),
  )

export async function addToEpicentrFeed(offers: ChosenOffers) {
  const address = at('/api/suppliers/feeds/:id/marketplace', { id: offers.feedId })
  const sent = sendJson('POST', address, { offer_ids: offers.offerIds, mp: 'epicentr', on: true })
  const result = await published(offers, sent)
  // Not awaited, so the result text does not wait for the outgoing feeds to be read again.
  void refreshKeys(OUTFEEDS)
  return result
}
