/*
 * Builds the addresses of the goods analytics and gathers the reads and writes that use them.
 * Marketplace and window are part of an address, so each pair is read separately, while refreshes
 * name the bare path. The writes for advice and discounts refresh what they touch themselves;
 * after a made-to-order mark the caller does it with `refreshOnOrder`.
 */
import { at } from '@/core/api/contract'
import { isUnclear } from '@/core/api/failures'
import { rereadKeys, unlessStored } from '@/core/api/freshReads'
import { keptFor, refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { having } from '@/core/merged'
import { sendRenewal } from '@/stock/discountRenewal'
import type { RenewalTerm } from '@/stock/stockContract'
import type { ProductDecisionRecord } from '../decision'
import '../productsContract'

const DECISIONS = '/api/products/decision'
const INSIGHTS = '/api/products/ai_insights'
/**
 * Reading and refreshing must build the same address, so both leave `force` at false; only
 * `renewInsights` sets it.
 */
const insightsUrl = (marketplace: string, window_days: number, force = false) =>
  at(INSIGHTS, { marketplace, window_days, force })

export const productsExportUrl = (marketplace: string) => at('/api/export/products', { marketplace })

/**
 * Shared by the read and by the check after a failed mark, so both speak of the same list.
 */
const decisionsOf = (marketplace: string, window_days: number) =>
  at(DECISIONS, { marketplace, window_days, limit: 10_000 })
export const useDecisions = (marketplace: string, window_days: number) =>
  useRead(decisionsOf(marketplace, window_days), keptFor(120))
export const rereadDecisions = () => rereadKeys(DECISIONS)
export const refreshAnalytics = () => refreshKeys(DECISIONS, INSIGHTS)

export const useInsights = (marketplace: string, days: number) => useRead(insightsUrl(marketplace, days), keptFor(60))

export async function renewInsights(marketplace: string, days: number) {
  // It is made and paid for, whatever the answer says: the plain address has it.
  const fresh = await readOnce(insightsUrl(marketplace, days, true)).catch((problem) => {
    // An unclear answer is swallowed and leaves `fresh` undefined, so the refresh below still
    // runs; a clear refusal goes on to the caller.
    if (!isUnclear(problem)) throw problem
  })
  // A refusal can also come inside a readable answer. It is thrown before the refresh, with the
  // server's own words.
  if (fresh?.error) throw new Error(fresh.error)
  // Another window or page may be shown by now: that nothing reads it there is no failure.
  await refreshKeys(insightsUrl(marketplace, days))
}

export const useSeasonality = () => useRead(at('/api/analytics/yoy', { months: 12, top_n: 8 }), keptFor(300))
export const useTopProducts = (window_days: number) =>
  useRead(at('/api/shops/top-products', { window_days, top_n: 15 }))

/** `shown`: the marketplace and the window of the list. Goods that name no marketplace are of that one. */
export function saveOnOrder(
  { sku, marketplace, product_id }: ProductDecisionRecord,
  shown: Parameters<typeof decisionsOf>,
  on: boolean,
) {
  // An empty article is sent as null, and an empty marketplace is replaced by that of the list: ''
  // in a list of 'rozetka' is sent as 'rozetka'.
  const body = { sku: sku || null, marketplace: marketplace || shown[0], product_id, on }
  // Matches a record by article, id and the wanted mark together, so the same product with the old
  // mark does not pass.
  const isStored = having({ sku, product_id, on_order: on })
  return sendJson('POST', '/api/products/on-order', body).catch(
    unlessStored(decisionsOf(...shown), ({ items }) => items.some(isStored)),
  )
}
export const refreshOnOrder = () => refreshKeys(DECISIONS, INSIGHTS, '/api/master-stock')

/**
 * Each id goes in a group of its own: [4, 9] is sent as [[4], [9]].
 */
export async function extendDiscounts(product_ids: number[], term: RenewalTerm) {
  try {
    return await sendRenewal(
      product_ids.map((id) => [id]),
      term,
    )
  } finally {
    // Runs after a failure too, since some discounts may have been extended by then. It is not
    // awaited, so the caller gets the outcome without waiting for the reads.
    void refreshKeys(DECISIONS, '/api/master-stock', '/api/products/expired-discounts', '/api/me/setup-status')
  }
}
