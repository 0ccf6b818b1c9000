import { keptFor, refreshKeys, rereadKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import type { AiInsightsReport, ProductDecisionRecord, ProductDecisionReport } from '../decision'
import type { TopProductsReport, YearOverYearReport } from '../sales'

const DECISIONS = '/api/products/decision'
const INSIGHTS = '/api/products/ai_insights'
const scope = (marketplace: string, days: number) => `marketplace=${marketplace}&window_days=${days}`
const insightsUrl = (marketplace: string, days: number) => `${INSIGHTS}?${scope(marketplace, days)}`

export const productsExportUrl = (marketplace: string) => `/api/export/products?marketplace=${marketplace}`

export const useDecisions = (marketplace: string, days: number) =>
  useRead<ProductDecisionReport>(`${DECISIONS}?${scope(marketplace, days)}&limit=10000`, keptFor(120))
export const rereadDecisions = () => rereadKeys(DECISIONS)

export const useInsights = (marketplace: string, days: number) =>
  useRead<AiInsightsReport>(insightsUrl(marketplace, days), keptFor(60))

export async function renewInsights(marketplace: string, days: number) {
  const address = insightsUrl(marketplace, days)
  const fresh = await readOnce<AiInsightsReport>(`${address}&force=true`)
  if (fresh.error) throw new Error(fresh.error)
  await rereadKeys(address)
}

export const useSeasonality = () => useRead<YearOverYearReport>('/api/analytics/yoy?months=12&top_n=8', keptFor(300))
export const useTopProducts = (days: number) =>
  useRead<TopProductsReport>(`/api/shops/top-products?window_days=${days}&top_n=15`)

export async function toggleOnOrder({ sku, marketplace, product_id, on_order }: ProductDecisionRecord) {
  await sendJson('POST', '/api/products/on-order', { sku: sku || null, marketplace, product_id, on: !on_order })
  void refreshKeys(DECISIONS, INSIGHTS, '/api/master-stock')
}

export type Term = { extend_days: number } | { extend_to_date: string }
interface Extension {
  background: boolean
  queued?: number
  extended?: number
  failed?: unknown[]
}
export async function extendDiscounts(product_ids: number[], term: Term) {
  const answer = await sendJson<Extension>('POST', '/api/products/bulk-extend-discount', { product_ids, ...term })
  void refreshKeys(DECISIONS, '/api/master-stock', '/api/products/expired-discounts', '/api/me/setup-status')
  return answer
}
