/*
 * Reads the overview's figures from the server for one shop and marketplace. The key figures
 * follow the chosen period, while the daily sales and the summary of orders have fixed spans of
 * their own. useAttentionCounts gathers several reads into one set of counts and renews it only
 * when none of them is loading.
 */
import { useRef } from 'react'
import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import '@/finance/financeContract'
import type { OrdersQuery } from '@/orders/ordersContract'
import '@/orders/ordersContract'
import '@/stock/stockContract'
import type { OrdersScope } from '../orders_tab/ordersData'
import type { MobilePermissions } from '../permissions'
import { type AttentionCounts, SUMMARY_DAYS } from './attention'

export const useKpi = ({ shopId, marketplace }: OrdersScope, period: string) =>
  useRead(at('/api/kpi', { marketplace, period }), { shopId })

export const useDailySales = ({ shopId, marketplace }: OrdersScope) =>
  useRead(at('/api/sales/daily', { marketplace, period: '90d' }), { shopId })

export function useAttentionCounts({ shopId, marketplace }: OrdersScope, perm: MobilePermissions) {
  // Without the permission the addresses are null and those counts stay missing; the hooks still
  // run in the same order.
  const seesOrders = perm.can('orders')
  // Only the total is used, so a page of one order is enough.
  const counting = (filter: OrdersQuery) =>
    seesOrders ? at('/api/orders/list', { marketplace, page_size: 1, page: 1, ...filter }) : null
  const waiting = useRead(counting({ status: 'waiting' }), { shopId })
  const summary = useRead(seesOrders ? at('/api/orders/summary', { marketplace, days: SUMMARY_DAYS }) : null, {
    shopId,
  })
  const fiscal = useRead(counting({ awaiting_fiscal: true }), { shopId })
  const returns = useRead(counting({ returns: 'active' }), { shopId })
  // The marketplace is not sent, so a change of it leaves the stock counts as they are.
  const stockAddress = perm.can('stock') ? at('/api/master-stock', { page_size: 1, page: 1, filter: 'all' }) : null
  const stock = useRead(stockAddress, { shopId })

  const reads = [waiting, summary, fiscal, returns, stock]
  // All change together, and those of the last marketplace stay until then: everything below would jump.
  const counts = useRef<AttentionCounts>(undefined)
  // During the first round the ref is still undefined, which Counted takes as waiting. Once a
  // failed read without data is no longer loading, its count is simply missing and hasFailed tells
  // of it.
  if (!reads.some(({ isLoading }) => isLoading))
    counts.current = {
      newCnt: waiting.data?.total,
      noTtn: summary.data?.no_ttn,
      unpaid: summary.data?.unpaid_count,
      fiscal: fiscal.data?.total,
      returns: returns.data?.total,
      low: stock.data?.counts.low,
      out: stock.data?.counts.out_of_stock,
    }
  return {
    counts: counts.current,
    hasFailed: reads.some(({ error }) => error),
  }
}
