/*
 * Gathers the hub's server reads, two of them repeated every two minutes, and the refresh to call
 * after a change.
 */
import { at } from '@/core/api/contract'
import { refreshKeys, useRead } from '@/core/api/reads'
import { adsFetchJson } from './adsRequests'

/**
 * The product list is not among these keys, as readProductPage fetches it outside useRead.
 */
export const invalidateAdsHubData = () =>
  refreshKeys('/api/adshub/campaigns', '/api/adshub/results', '/api/adshub/overview', '/api/adshub/creatives')

export const useAdsOverview = (days: number) =>
  useRead(at('/api/adshub/overview', { days }), { refreshInterval: 120_000 })

export const useAdResults = (days: number) => useRead(at('/api/adshub/results', { days }), { refreshInterval: 120_000 })

export const readProductPage = (query: string) => adsFetchJson(at('/api/adshub/products', query))
