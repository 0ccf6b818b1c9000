import { useState } from 'react'
import { at, searchedAt } from '@/core/api/contract'
import { readNow, thenRefreshed } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import type { SharedRecord } from '@/core/api/sharedRecord'
import { decimalComma } from '@/core/format'
import '../catalogueContract'
import { FEEDS } from '../feeds/feedsData'
import type { OfferFilter, OfferId, SupplierFeedRecord, SupplierOfferRecord, Tying } from '../supplierFeed'
import { OFFERS_PER_PAGE } from './offerRules'

export interface OfferQuery {
  q: string
  filter: OfferFilter
  page: number
}

/**
 * The list has no polling of its own: its address changes whenever the polled feed tells of a change. The rows stay in
 * use meanwhile; those of an earlier search or page only stay in sight, and go when the new ones cannot be read.
 */
export function useOffers(feed: SupplierFeedRecord, { q, filter, page }: OfferQuery) {
  const version = [feed.last_fetched_at, feed.last_synced_at, feed.running ? 1 : 0].join('|')
  const query = { q, filter, page, per_page: OFFERS_PER_PAGE, v: version }
  const address = searchedAt('/api/suppliers/feeds/:id/items', { id: feed.id, ...query })
  const { data, error, isLoading, mutate } = useRead(address, { keepPreviousData: true })
  const question = JSON.stringify([q, filter, page])
  const [answered, setAnswered] = useState(question)
  if (!isLoading && !error && answered !== question) setAnswered(question)
  const isStale = answered !== question
  return { data: isStale && error ? undefined : data, error, isStale, mutate }
}

/** All that «Звʼязати збіги» would tie, with the seller's own pieces and prices. */
export async function readSuggested(feedId: number) {
  const query = { id: feedId, q: '', filter: 'suggested', per_page: 200 } as const
  const offers: SupplierOfferRecord[] = []
  for (let page = 1; ; page++) {
    const { items, total } = await readOnce(searchedAt('/api/suppliers/feeds/:id/items', { ...query, page }))
    offers.push(...items)
    if (items.length === 0 || offers.length >= total) break
  }
  return offers.map(({ suggest_sku, suggest_qty, suggest_to_send, suggest_price, target_qty, target_price }) => ({
    sku: suggest_sku ?? '',
    qty: suggest_qty,
    to_send: suggest_to_send,
    target_qty,
    price: suggest_price,
    target_price,
  }))
}

/** `sku` null unlinks. */
export const linkOffer = (
  feedId: number,
  offer_id: OfferId,
  sku: string | null,
  { zero_stock = false, ...tying }: Tying & { zero_stock?: boolean } = {},
) =>
  thenRefreshed(
    sendJson('POST', at('/api/suppliers/feeds/:id/link', { id: feedId }), { offer_id, sku, zero_stock, ...tying }),
    FEEDS,
  )

export const linkSuggestedOffers = (feedId: number, tying: Tying) =>
  thenRefreshed(
    sendJson(
      'POST',
      at('/api/suppliers/feeds/:id/link-suggested', { id: feedId }),
      tying.owns_none ? tying : undefined,
    ),
    FEEDS,
  )

/** An offer's own price as its field has it; none, and the feed's rules count. */
export const ownPriceOf = ({ own_price }: SupplierOfferRecord) => ({ price: decimalComma(own_price ?? '') })
export const offerPrice = (
  feedId: number,
  offer: SupplierOfferRecord,
): SharedRecord<ReturnType<typeof ownPriceOf>> => ({
  key: `${FEEDS}/${feedId}/items#${offer.offer_id}`,
  async read() {
    const query = { q: offer.name, filter: 'all', page: 1, per_page: OFFERS_PER_PAGE } as const
    const { items } = await readNow(searchedAt('/api/suppliers/feeds/:id/items', { id: feedId, ...query }))
    return ownPriceOf(items.find(({ offer_id }) => offer_id === offer.offer_id) ?? offer)
  },
  refresh: () => refreshKeys(`${FEEDS}/${feedId}/items`),
})
export const saveOwnPrice = (feedId: number, offer_id: OfferId, own_price: number | null) =>
  sendJson('POST', at('/api/suppliers/feeds/:id/own-price', { id: feedId }), { offer_id, own_price })
