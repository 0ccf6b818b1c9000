/*
 * Reads and changes supplier feeds and outgoing feeds over the API. The hooks poll the two lists,
 * and the writes send JSON to the same endpoints. FEEDS and OUTFEEDS serve both as addresses and
 * as the keys by which the lists are refreshed, so a write has to name the right key for the
 * screen to follow it.
 */
import { at } from '@/core/api/contract'
import { rereadKeys, thenRefreshed } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { recordIn } from '@/core/api/sharedRecord'
import { useKnown } from '@/core/api/useKnown'
import '../catalogueContract'
import type { PricingRules } from '../pricingRules'
import type { SupplierFeedRecord } from '../supplierFeed'

export const FEEDS = '/api/suppliers/feeds'
export const OUTFEEDS = '/api/suppliers/outfeeds'

/**
 * A feed with status "new" counts as being fetched even before running is set, which keeps the
 * quick polling on for it.
 */
export const isFetching = ({ running, status }: SupplierFeedRecord) => running || status === 'new'

/**
 * One feed that is being fetched is enough for polling every 4 seconds; with none, or before the
 * list is known, it is every 60.
 */
export function useFeeds() {
  // A number, not a function: that would be asked only when the minute that is running has passed.
  const refreshInterval = useKnown(FEEDS)?.feeds.some(isFetching) ? 4_000 : 60_000
  return useRead(FEEDS, { refreshInterval })
}
export const useOutgoingFeeds = () => useRead(OUTFEEDS, { refreshInterval: 60_000 })

/** The list of feeds and the offers on view. */
export const refreshFeeds = () => refreshKeys(FEEDS)
export const rereadFeeds = () => rereadKeys(FEEDS)

export const previewFeed = (url: string) => sendJson('POST', '/api/suppliers/preview', { url })

export async function addFeed(feed: PricingRules & { url: string; name: string | null }) {
  const { id } = await thenRefreshed(sendJson('POST', FEEDS, feed), FEEDS)
  return id
}

export const fetchFeed = (id: number, isForced: boolean) =>
  thenRefreshed(sendJson('POST', at('/api/suppliers/feeds/:id/refresh', { id, force: String(isForced) })), FEEDS)

export const feedIn = (id: number) =>
  recordIn(
    FEEDS,
    id,
    ({ feeds }) => feeds,
    (feed) => feed,
  )

/**
 * Sends the editable fields only. Four empty numbers go as 0, while round_to and min_price go as
 * they are. No refresh is asked for here, unlike in addFeed.
 */
export function saveFeed(feed: SupplierFeedRecord) {
  const { name, url, enabled, price_mode, round_to, min_price, sync_qty, sync_price } = feed
  return sendJson('PATCH', at('/api/suppliers/feeds/:id', { id: feed.id }), {
    name,
    url,
    enabled,
    price_mode,
    markup_pct: feed.markup_pct ?? 0,
    markup_fixed: feed.markup_fixed ?? 0,
    round_to,
    min_price,
    available_qty: feed.available_qty ?? 0,
    qty_reserve: feed.qty_reserve ?? 0,
    sync_qty,
    sync_price,
  })
}

export async function deleteFeed(id: number, takesOffSale: boolean) {
  // Reached only when the deletion succeeded, as a refusal throws above. Not awaited, so the
  // caller goes on before both lists are read again.
  await sendJson('DELETE', at('/api/suppliers/feeds/:id', { id, zero_stock: String(takesOffSale) }))
  void refreshKeys(FEEDS, OUTFEEDS)
}
