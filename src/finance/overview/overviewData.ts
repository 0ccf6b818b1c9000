import { useMemo } from 'react'
import { getActiveShopId } from '@/core/api/browserSession'
import { refreshKeys } from '@/core/api/reads'
import { useFeed } from '@/core/api/useFeed'
import { useShops } from '@/core/shop'
import type {
  AbcRow,
  BuyoutRecord,
  CashflowRecord,
  CrossMarketplaceOverview,
  LowStockRow,
  StockValueRecord,
  TopProductRow,
} from '../feeds'
import type { DailySalesRow, HiddenFigures, KpiByShopRecord, KpiRecord } from '../kpi'
import { comparisonPeriod, seriesOf } from '../salesChart/series'

const OVERVIEW_QUERY_OPTIONS = { revalidateOnFocus: false }
const useOverviewFeed = <T>(address: string | false | null) => useFeed<T>(address || null, OVERVIEW_QUERY_OPTIONS)

/** All start together, but the comparison, which needs the days. Nothing is asked that this person may not see. */
export function useOverviewFeeds(period: string, marketplace: string, hid: HiddenFigures) {
  const where = `marketplace=${marketplace}`
  const scope = `period=${period}&${where}`
  const { shops = [] } = useShops()
  const isMultiShop = shops.filter(({ is_active }) => is_active !== false).length > 1 && !getActiveShopId()

  const kpi = useOverviewFeed<KpiRecord>(`/api/kpi?${scope}`)
  const daily = useOverviewFeed<DailySalesRow[]>(`/api/sales/daily?${scope}`)
  const monthBefore = comparisonPeriod(daily.data)
  const comparison = useOverviewFeed<DailySalesRow[]>(
    monthBefore && `/api/sales/daily?period=${monthBefore}&${where}&econ=0`,
  )
  const rows = daily.data
  const rowsBefore = comparison.isStale ? undefined : comparison.data
  const isProfitHidden = hid.profit
  const series = useMemo(() => rows && seriesOf(rows, rowsBefore, isProfitHidden), [rows, rowsBefore, isProfitHidden])

  const topBy = (metric: string) => `/api/products/top?metric=${metric}&limit=8&${scope}`
  return {
    kpi,
    daily,
    series,
    isMultiShop,
    byShop: useOverviewFeed<KpiByShopRecord>(isMultiShop && `/api/kpi/by-shop?${scope}`),
    top: useOverviewFeed<TopProductRow[]>(topBy(hid.revenue ? 'quantity' : 'revenue')),
    topByProfit: useOverviewFeed<TopProductRow[]>(!hid.profit && !hid.revenue && topBy('profit')),
    abc: useOverviewFeed<AbcRow[]>(!hid.revenue && `/api/analysis/abc?by=revenue&${scope}`),
    low: useOverviewFeed<LowStockRow[]>(`/api/stock/low?window_days=30&days_threshold=30&${where}`),
    stockValue: useOverviewFeed<StockValueRecord>(!(hid.cogs && hid.revenue) && `/api/stock/value?${where}`),
    buyout: useOverviewFeed<BuyoutRecord>(`/api/analytics/buyout?days=90&${where}&prev=1`),
    cash: useOverviewFeed<CashflowRecord>(!hid.revenue && `/api/cashflow/cumulative?period=${period}`),
  }
}

export const useCrossMarketplace = (days: number) =>
  useFeed<CrossMarketplaceOverview>(`/api/cross-marketplace/overview?days=${days}`, {
    ...OVERVIEW_QUERY_OPTIONS,
    dedupingInterval: 30_000,
  })

const FEEDS = 'kpi sales products/top analysis analytics stock/low stock/value cashflow cross-marketplace'.split(' ')
/** Feeds mostly fail together: one press brings back every card. */
export const retryOverview = () => refreshKeys(...FEEDS.map((feed) => `/api/${feed}`))
