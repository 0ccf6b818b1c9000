/*
 * Gathers the reads behind a set of finance cards into one hook, giving a feed no address when its
 * figures are hidden from this person or it does not apply. The daily sales are read for their own
 * sake and also lead to a second read: their rows give the period to compare with, and both sets
 * of rows then meet in the memoised chart series. The comparison of marketplaces has a hook of its
 * own, with its own number of days.
 */
import { useMemo } from 'react'
import { getActiveShopId } from '@/core/api/browserSession'
import { type Addressed, at } from '@/core/api/contract'
import { refreshKeys } from '@/core/api/reads'
import { useFeed } from '@/core/api/useFeed'
import { useCurrency } from '@/core/currency'
import { useShops } from '@/core/shop'
import { useLastKnown } from '@/core/useLastKnown'
import type { TopMetric } from '../feeds'
import '../financeContract'
import type { HiddenFigures } from '../kpi'
import { comparisonPeriod, seriesOf } from '../salesChart/series'

const OVERVIEW_QUERY_OPTIONS = { revalidateOnFocus: false }
/**
 * Turns false into null, so that a caller can write a condition before the address while the hook
 * itself still runs on every render, as React requires.
 */
const useOverviewFeed = <A extends Addressed<'GET'>>(address: A | false | null) =>
  useFeed(address || null, OVERVIEW_QUERY_OPTIONS)

/** All start together, but the comparison, which needs the days. Nothing is asked that this person may not see. */
export function useOverviewFeeds(period: string, marketplace: string, hid: HiddenFigures) {
  const scope = { period, marketplace }
  const { shops } = useShops()
  // A shop without an is_active value counts as active; only an explicit false leaves it out.
  const active = useLastKnown('active', shops?.filter(({ is_active }) => is_active !== false).length)
  // An undefined count becomes NaN, which is not above 1, so the split by shop is not asked for
  // until the number of shops is known.
  const isMultiShop = Number(active) > 1 && !getActiveShopId()

  const kpi = useOverviewFeed(at('/api/kpi', scope))
  const daily = useOverviewFeed(at('/api/sales/daily', scope))
  const monthBefore = comparisonPeriod(daily.data, useCurrency().uiPrefs?.analytics_since)
  const comparison = useOverviewFeed(
    monthBefore && at('/api/sales/daily', { period: monthBefore, marketplace, econ: 0 }),
  )
  const rows = daily.data
  // A stale comparison is left out, and the series is then built from the current rows alone.
  const rowsBefore = comparison.isStale ? undefined : comparison.data
  const isProfitHidden = hid.profit
  const series = useMemo(() => rows && seriesOf(rows, rowsBefore, isProfitHidden), [rows, rowsBefore, isProfitHidden])

  const topBy = (metric: TopMetric) => at('/api/products/top', { metric, limit: 8, ...scope })
  // With revenue hidden, the first top list is ranked by quantity. The value of the stock is
  // skipped only when cost and revenue are both hidden: one visible figure is enough to ask for
  // it.
  return {
    kpi,
    daily,
    series,
    isMultiShop,
    byShop: useOverviewFeed(isMultiShop && at('/api/kpi/by-shop', scope)),
    top: useOverviewFeed(topBy(hid.revenue ? 'quantity' : 'revenue')),
    topByProfit: useOverviewFeed(!hid.profit && !hid.revenue && topBy('profit')),
    abc: useOverviewFeed(!hid.revenue && at('/api/analysis/abc', { by: 'revenue', ...scope })),
    low: useOverviewFeed(at('/api/stock/low', { window_days: 30, days_threshold: 30, marketplace })),
    stockValue: useOverviewFeed(!(hid.cogs && hid.revenue) && at('/api/stock/value', { marketplace })),
    buyout: useOverviewFeed(at('/api/analytics/buyout', { days: 90, marketplace, prev: 1 })),
    cash: useOverviewFeed(!hid.revenue && at('/api/cashflow/cumulative', { period })),
  }
}

export const useCrossMarketplace = (days: number) =>
  useFeed(at('/api/cross-marketplace/overview', { days }), {
    ...OVERVIEW_QUERY_OPTIONS,
    dedupingInterval: 30_000,
  })

const FEEDS = 'kpi sales products/top analysis analytics stock/low stock/value cashflow cross-marketplace'.split(' ')
/** Every card at once: feeds mostly fail together, too. */
export const refreshOverview = () => refreshKeys(...FEEDS.map((feed) => `/api/${feed}`))
