import { refreshKeys, rereadKeys } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { FEEDS, feedPath, OUTFEEDS, refreshFeeds } from '../feeds/feedsData'
import type { CategoryMatchRecord } from '../marketCategories'
import type { OfferId, PublishResultRecord } from '../supplierFeed'

/** The offers that are being published. */
export interface ChosenOffers {
  feedId: number
  offerIds: readonly OfferId[]
}
export type CategoryMarket = 'prom' | 'rozetka'

export const rozetkaCategorySearch = (shopId: number) => (text: string) =>
  `/api/suppliers/rozetka-categories/search?shop_id=${shopId}&q=${encodeURIComponent(text)}`

export async function suggestCategories(market: CategoryMarket, { feedId, offerIds }: ChosenOffers, shop_id: number) {
  const address = feedPath(feedId, market === 'prom' ? '/prom-categories' : '/rozetka-categories')
  const answer = await sendJson<{ categories?: CategoryMatchRecord[] }>('POST', address, {
    offer_ids: offerIds,
    shop_id,
  })
  return answer.categories ?? []
}

/** Each offer tells whether it is on its way. */
export const rereadOffers = () => rereadKeys(FEEDS)

async function publish({ feedId, offerIds }: ChosenOffers, rest: string, body: object) {
  const sent = sendJson<Partial<PublishResultRecord>>('POST', feedPath(feedId, rest), { offer_ids: offerIds, ...body })
  const result = await sent
  void refreshFeeds()
  // Without a word of how many, all of them were taken.
  return { ...result, count: result.count ?? offerIds.length, skipped: result.skipped ?? [] }
}

/** The row of offers without a category goes under the empty key. */
const categoryMap = (rows: readonly CategoryMatchRecord[], choiceOf: (row: CategoryMatchRecord) => unknown) =>
  Object.fromEntries(rows.filter(choiceOf).map((row) => [row.category ?? '', choiceOf(row)]))

export const publishToProm = (
  offers: ChosenOffers,
  place: { shop_id: number; group_id: number },
  rows: readonly CategoryMatchRecord[],
) => publish(offers, '/publish-prom', { ...place, category_map: categoryMap(rows, (row) => row.prom?.id) })

export const createOnRozetka = (offers: ChosenOffers, shop_id: number, rows: readonly CategoryMatchRecord[]) =>
  publish(offers, '/rozetka', { shop_id, category_map: categoryMap(rows, (row) => row.rozetka) })

export async function addToEpicentrFeed(offers: ChosenOffers) {
  const result = await publish(offers, '/marketplace', { mp: 'epicentr', on: true })
  void refreshKeys(OUTFEEDS)
  return result
}
