import { refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { feedPath, refreshFeeds } from '../feeds/feedsData'
import type { OfferFilter, OfferId, OfferList, SupplierFeedRecord } from '../supplierFeed'
import { OFFERS_PER_PAGE } from './offerRules'

export interface OfferQuery {
  q: string
  filter: OfferFilter
  page: number
}

/** The list has no polling of its own: its address changes whenever the polled feed tells of a change. */
export function useOffers(feed: SupplierFeedRecord, { q, filter, page }: OfferQuery) {
  const version = [feed.last_fetched_at, feed.last_synced_at, feed.running ? 1 : 0].join('|')
  const query = `q=${encodeURIComponent(q)}&filter=${filter}&page=${page}&per_page=${OFFERS_PER_PAGE}`
  return useRead<OfferList>(feedPath(feed.id, `/items?${query}&v=${encodeURIComponent(version)}`), {
    keepPreviousData: true,
  })
}

/** `sku` null unlinks. */
export async function linkOffer(feedId: number, offer_id: OfferId, sku: string | null, zero_stock: boolean) {
  await sendJson('POST', feedPath(feedId, '/link'), { offer_id, sku, zero_stock })
  await refreshFeeds()
}

export async function linkSuggestedOffers(feedId: number) {
  const { linked } = await sendJson<{ linked: number }>('POST', feedPath(feedId, '/link-suggested'))
  await refreshFeeds()
  return linked
}

/** Null returns to the feed's rules. */
export async function saveOwnPrice(feedId: number, offer_id: OfferId, own_price: number | null) {
  await sendJson('POST', feedPath(feedId, '/own-price'), { offer_id, own_price })
  await refreshKeys(feedPath(feedId, '/items'))
}
