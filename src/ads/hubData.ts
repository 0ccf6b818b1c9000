import { refreshKeys, useRead } from '@/core/api/reads'
import { adsFetchJson } from './adsRequests'
import type { AdResultsReport } from './campaign'
import type { AdsHubOverviewRecord, AdsHubProductPage } from './hubRecords'

export const invalidateAdsHubData = () =>
  refreshKeys('/api/adshub/campaigns', '/api/adshub/results', '/api/adshub/overview', '/api/adshub/creatives')

export const useAdsOverview = (days: number) =>
  useRead<AdsHubOverviewRecord>(`/api/adshub/overview?days=${days}`, { refreshInterval: 120_000 })

export const useAdResults = (days: number) =>
  useRead<AdResultsReport>(`/api/adshub/results?days=${days}`, { refreshInterval: 120_000 })

export const readProductPage = (query: string) => adsFetchJson<AdsHubProductPage>(`/api/adshub/products?${query}`)
