import { keptFor, refreshKeys, setRead, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import type { MarketReportRecord, SellerHistoryRecord, SellerProductsRecord } from '../marketReport'
import type { Market, MarketRunsAnswer, MarketTrendsFeed, NicheFeed } from '../marketRun'

const RUNS = '/api/market/runs?limit=60'
const NICHES = '/api/discover-niches'
const runUrl = (id: number) => `/api/market/runs/${id}`

function runsPace(answer: MarketRunsAnswer | undefined) {
  if (answer?.queued.length) return 3_000
  return answer?.items.some(({ status }) => status === 'running') ? 5_000 : 30_000
}
export const useMarketRuns = () => useRead<MarketRunsAnswer>(RUNS, { refreshInterval: runsPace })

export const useMarketReport = (id: number) =>
  useRead<MarketReportRecord>(runUrl(id), { refreshInterval: 30_000, dedupingInterval: 0 })
export const useSellerSparklines = (id: number) =>
  useRead<{ sparklines: Record<string, number[]> }>(`${runUrl(id)}/sellers-sparkline`, keptFor(60))
export const useSellerProducts = (id: number, seller: number) =>
  useRead<SellerProductsRecord>(`${runUrl(id)}/seller/${seller}`)
export const useSellerHistory = (seller: number) =>
  useRead<SellerHistoryRecord>(`/api/market/sellers/${seller}/history?days=90`)
export const useMarketTrends = () => useRead<MarketTrendsFeed>('/api/market-trends', keptFor(300))
export const useNiches = () => useRead<NicheFeed>(NICHES, keptFor(60))
export const recomputeNiches = async () => setRead(NICHES, await readOnce<NicheFeed>(`${NICHES}?force=true`))
export const categorySearchUrl = (market: Market, words: string) =>
  `/api/market/category-search?mp=${market}&q=${encodeURIComponent(words)}`

/** Gives the run that answers in place of a new one, where there is such a run. */
export async function startRun(category_url: string, target_products: number): Promise<number | undefined> {
  const asked = { category_url, target_products, deep: true, force: false }
  const answer = await sendJson<{ reused_existing?: boolean; existing_run_id?: number }>(
    'POST',
    '/api/market/analyze',
    asked,
  )
  await refreshKeys(RUNS)
  return answer.reused_existing ? answer.existing_run_id : undefined
}

export const cancelRun = (id: number) => sendJson('POST', `${runUrl(id)}/cancel`).finally(() => refreshKeys(RUNS))

export async function deleteRun(id: number) {
  await sendJson('DELETE', runUrl(id))
  // It goes from the list at once, so that it is not chosen again.
  await setRead<MarketRunsAnswer>(
    RUNS,
    (known) => known && { ...known, items: known.items.filter((run) => run.id !== id) },
  )
  void refreshKeys(RUNS)
}

export async function requestMarketAiSummary(id: number, force: boolean) {
  await sendJson('POST', `${runUrl(id)}/ai-summary${force ? '?force=true' : ''}`)
  await refreshKeys(runUrl(id))
}
