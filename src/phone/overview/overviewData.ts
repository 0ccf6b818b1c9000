import { useRead } from '@/core/api/reads'
import type { DailySalesRow, KpiRecord } from '@/finance/kpi'
import type { OrderList, OrderSummaryRecord } from '@/orders/order'
import type { StockListResponse } from '@/stock/stock'
import type { OrdersScope } from '../orders_tab/ordersData'
import type { MobilePermissions } from '../permissions'
import type { AttentionCounts } from './attention'

export const useKpi = ({ shopId, marketplace }: OrdersScope, period: string) =>
  useRead<KpiRecord>(`/api/kpi?marketplace=${marketplace}&period=${encodeURIComponent(period)}`, { shopId })

export const useDailySales = ({ shopId, marketplace }: OrdersScope) =>
  useRead<DailySalesRow[]>(`/api/sales/daily?marketplace=${marketplace}&period=90d`, { shopId })

export function useAttentionCounts({ shopId, marketplace }: OrdersScope, perm: MobilePermissions) {
  const ofOrders = (address: string) => (perm.can('orders') ? `/api/orders/${address}` : null)
  const counting = (filter: string) => ofOrders(`list?marketplace=${marketplace}&page_size=1&page=1&${filter}`)
  const waiting = useRead<OrderList>(counting('status=waiting'), { shopId })
  const summary = useRead<OrderSummaryRecord>(ofOrders(`summary?marketplace=${marketplace}&days=30`), { shopId })
  const fiscal = useRead<OrderList>(counting('awaiting_fiscal=true'), { shopId })
  const returns = useRead<OrderList>(counting('returns=active'), { shopId })
  const stockAddress = perm.can('stock') ? '/api/master-stock?page_size=1&page=1&filter=all' : null
  const stock = useRead<StockListResponse>(stockAddress, { shopId })

  const reads = [waiting, summary, fiscal, returns, stock]
  const counts: AttentionCounts = {
    newCnt: waiting.data?.total,
    noTtn: summary.data?.no_ttn,
    unpaid: summary.data?.unpaid_count,
    fiscal: fiscal.data?.total,
    returns: returns.data?.total,
    low: stock.data?.counts?.low,
    out: stock.data?.counts?.out_of_stock,
  }
  return {
    counts: reads.some(({ isLoading }) => isLoading) ? undefined : counts,
    hasFailed: reads.some(({ error }) => error),
  }
}
