import { at } from '@/core/api/contract'
import { patchReads, refreshKeys, setRead, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import '../productsContract'

export interface Listing {
  productId: number
  marketplace: string
}

const WATCH_LIST = '/api/competitors/watch-list'
const ofListing = ({ productId: id, marketplace }: Listing) => ({ id, marketplace })
const exclusionsUrl = (listing: Listing) => at('/api/products/:id/competitor-exclusions', ofListing(listing))
const watchUrl = (listing: Listing) => at('/api/competitors/watch/:id', ofListing(listing))

export const useCompetitors = (listing: Listing, limit?: number) =>
  useRead(at('/api/products/:id/competitors', { limit, ...ofListing(listing) }))
export const useCompetitorHistory = (listing: Listing) =>
  useRead(at('/api/products/:id/competitors-history', { days: 30, ...ofListing(listing) }))
export const useSuggestedPrice = ({ productId: id }: Listing) =>
  useRead(at('/api/products/:id/suggested-price', { id }))
export const useHiddenCompetitors = (listing: Listing) => useRead(exclusionsUrl(listing))
export const useWatch = (listing: Listing) => useRead(watchUrl(listing))
export const useWatchList = () => useRead(WATCH_LIST)

/** All that follows from a listing's competitors. */
export const invalidateCompetitorCaches = (listing: Listing) =>
  refreshKeys(
    ...['competitors', 'competitors-history', 'competitor-exclusions', 'suggested-price'].map(
      (what) => `/api/products/${listing.productId}/${what}`,
    ),
    WATCH_LIST,
    '/api/products/decision',
  )

export const askForScan = (listing: Listing) =>
  sendJson('POST', at('/api/competitors/refresh-product/:id', ofListing(listing)), undefined, {
    headers: { 'Cache-Control': 'no-cache' },
  })

/** The offer goes at once; after a refusal the next answer brings it back. */
export async function hideCompetitor(listing: Listing, url: string) {
  void patchReads(at('/api/products/:id/competitors', ofListing(listing)), (list) => ({
    ...list,
    competitors: list.competitors.filter((offer) => offer.url !== url),
  }))
  try {
    await sendJson('POST', exclusionsUrl(listing), { competitor_url: url })
  } finally {
    void invalidateCompetitorCaches(listing)
  }
}

export async function restoreCompetitor(listing: Listing, hidden: string) {
  const address = at('/api/products/:id/competitor-exclusions', { ...ofListing(listing), key: hidden })
  await sendJson('DELETE', address).finally(() => invalidateCompetitorCaches(listing))
}

export async function saveWatch(listing: Listing, on: boolean) {
  try {
    await sendJson('PUT', watchUrl(listing), { on })
    await setRead(watchUrl(listing), { watched: on })
  } finally {
    await refreshKeys(WATCH_LIST)
  }
}
