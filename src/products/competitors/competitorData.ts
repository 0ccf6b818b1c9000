import { patchReads, refreshKeys, setRead, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type {
  CompetitorExclusionRecord,
  CompetitorHistoryRecord,
  CompetitorListRecord,
  SuggestedPriceRecord,
  WatchListRecord,
} from '../competitor'

export interface Listing {
  productId: number
  marketplace: string
}
interface CompetitorWatchRecord {
  watched: boolean
}

const WATCH_LIST = '/api/competitors/watch-list'
const ofProduct = ({ productId }: Listing, what: string) => `/api/products/${productId}/${what}`
const competitorExclusionsUrl = (listing: Listing) =>
  ofProduct(listing, `competitor-exclusions?marketplace=${listing.marketplace}`)
const watchUrl = ({ productId, marketplace }: Listing) =>
  `/api/competitors/watch/${productId}?marketplace=${marketplace}`

export const useCompetitors = (listing: Listing, limit?: number) =>
  useRead<CompetitorListRecord>(
    ofProduct(listing, `competitors?${limit ? `limit=${limit}&` : ''}marketplace=${listing.marketplace}`),
  )
export const useCompetitorHistory = (listing: Listing) =>
  useRead<CompetitorHistoryRecord>(ofProduct(listing, `competitors-history?days=30&marketplace=${listing.marketplace}`))
export const useSuggestedPrice = (listing: Listing) =>
  useRead<SuggestedPriceRecord>(ofProduct(listing, 'suggested-price'))
export const useHiddenCompetitors = (listing: Listing) =>
  useRead<{ items: CompetitorExclusionRecord[] }>(competitorExclusionsUrl(listing))
export const useWatch = (listing: Listing) => useRead<CompetitorWatchRecord>(watchUrl(listing))
export const useWatchList = () => useRead<WatchListRecord>(WATCH_LIST)

/** All that follows from a listing's competitors. */
export const invalidateCompetitorCaches = (listing: Listing) =>
  refreshKeys(
    ofProduct(listing, 'competitor'),
    ofProduct(listing, 'suggested-price'),
    WATCH_LIST,
    '/api/products/decision',
  )

export const askForScan = ({ productId, marketplace }: Listing) =>
  sendJson('POST', `/api/competitors/refresh-product/${productId}?marketplace=${marketplace}`, undefined, {
    headers: { 'Cache-Control': 'no-cache' },
  })

/** The offer goes at once; after a refusal the next answer brings it back. */
export async function hideCompetitor(listing: Listing, url: string) {
  void patchReads<CompetitorListRecord>(ofProduct(listing, 'competitors?'), (list) => ({
    ...list,
    competitors: list.competitors.filter((offer) => offer.url !== url),
  }))
  try {
    await sendJson('POST', competitorExclusionsUrl(listing), { competitor_url: url })
  } finally {
    void invalidateCompetitorCaches(listing)
  }
}

export async function restoreCompetitor(listing: Listing, key: string) {
  await sendJson('DELETE', `${competitorExclusionsUrl(listing)}&key=${encodeURIComponent(key)}`).finally(() =>
    invalidateCompetitorCaches(listing),
  )
}

export async function saveWatch(listing: Listing, on: boolean) {
  try {
    await setRead(watchUrl(listing), await sendJson<CompetitorWatchRecord>('PUT', watchUrl(listing), { on }))
  } finally {
    await refreshKeys(WATCH_LIST)
  }
}
