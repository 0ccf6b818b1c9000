/*
 * Holds the server reads and writes of the market screens. Reads are hooks keyed by their address,
 * and the writes refresh or replace the data under those same addresses, so the components that
 * read them need no wiring to the writes. That is why an address used on both sides is built in
 * one place.
 */
import { at } from '@/core/api/contract'
import { thenRefreshed } from '@/core/api/freshReads'
import { keptFor, refreshKeys, setRead, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import type { Market, MarketRunsAnswer } from '../marketRun'
import '../productsContract'

/**
 * Reading, refreshing and editing the list must use this same key; a different limit would make
 * another address.
 */
const RUNS = at('/api/market/runs', { limit: 60 })
const NICHES = '/api/discover-niches'
const runUrl = (id: number) => at('/api/market/runs/:id', { id })

/**
 * Picks the polling pause in milliseconds from the last answer: 3 seconds while something is
 * queued, else 5 while a run is going, else 30. The queue is checked first, so it wins when both
 * hold. Before the first answer the pause is 30 seconds.
 */
function runsPace(answer: MarketRunsAnswer | undefined) {
  if (answer?.queued.length) return 3_000
  return answer?.items.some(({ status }) => status === 'running') ? 5_000 : 30_000
}
export const useMarketRuns = () => useRead(RUNS, { refreshInterval: runsPace })

export const useMarketReport = (id: number) => useRead(runUrl(id), { refreshInterval: 30_000, dedupingInterval: 0 })
export const useSellerSparklines = (id: number) =>
  useRead(at('/api/market/runs/:id/sellers-sparkline', { id }), keptFor(60))
export const useSellerProducts = (id: number, seller: number) =>
  useRead(at('/api/market/runs/:id/seller/:seller', { id, seller }))
/**
 * The 90 days are also named in the heading of the seller's history block, so the two must change
 * together.
 */
export const useSellerHistory = (id: number) => useRead(at('/api/market/sellers/:id/history', { id, days: 90 }))
export const useMarketTrends = () => useRead('/api/market-trends', keptFor(300))
export const useNiches = () => useRead(NICHES, keptFor(60))
/**
 * The forced recount has an address of its own, so its answer is put under the plain key, where
 * useNiches reads it.
 */
export const recomputeNiches = async () => setRead(NICHES, await readOnce(at(NICHES, { force: true })))
export const categorySearchUrl = (mp: Market, q: string) => at('/api/market/category-search', { mp, q })

/** Gives the run that answers in place of a new one, where there is such a run. */
export async function startRun(category_url: string, target_products: number): Promise<number | undefined> {
  // With force off, the server may answer with a run it already has.
  const asked = { category_url, target_products, deep: true, force: false } as const
  const answer = await sendJson('POST', '/api/market/analyze', asked)
  await refreshKeys(RUNS)
  // Undefined means that no existing run was reused. If the request fails, the error reaches the
  // caller and the list is not refreshed.
  return answer.reused_existing ? answer.existing_run_id : undefined
}

export const cancelRun = (id: number) =>
  thenRefreshed(sendJson('POST', at('/api/market/runs/:id/cancel', { id })), RUNS)

export async function deleteRun(id: number) {
  // The deletion is awaited first, so a failure leaves the list as it was.
  await sendJson('DELETE', runUrl(id))
  // It goes from the list at once, so that it is not chosen again.
  await setRead(RUNS, (known) => known && { ...known, items: known.items.filter((run) => run.id !== id) })
  // Not awaited: the caller can go on with the edited list while the server's own version is
  // fetched.
  void refreshKeys(RUNS)
}

export async function requestMarketAiSummary(id: number, force: boolean) {
  await sendJson('POST', at('/api/market/runs/:id/ai-summary', { id, force }))
  // The answer to the request is not used; the summary is part of the run, so the report is read
  // again.
  await refreshKeys(runUrl(id))
}
