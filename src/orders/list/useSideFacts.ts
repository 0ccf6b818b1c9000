import { canSeeBank } from '@/core/rights'
import { useShops } from '@/core/shop'
import { useAwaitingReceipts, useBankPendingCount, useCrmStatuses, useOrderSummary } from '../orderData'
import { type OrderFilters, periodDays } from './filters'

/** Counters and choices around the list. None is asked for before the first rows are there. */
export function useSideFacts(marketplace: string, filters: OrderFilters, isSyncing: boolean, isReady: boolean) {
  const { shops } = useShops()
  const days = periodDays(filters.period)
  const hasFiscal = shops?.some((shop) => shop.has_fiscal) ?? false
  const hasMono = canSeeBank() && (shops?.some((shop) => shop.has_mono) ?? false)
  const hasBanks = hasMono || (canSeeBank() && (shops?.some((shop) => shop.has_novapay) ?? false))
  return {
    days,
    hasFiscal,
    hasMono,
    hasBanks,
    summary: useOrderSummary(marketplace, filters.period, days, isSyncing, isReady).data,
    awaitingCount: useAwaitingReceipts(marketplace, days, isReady && hasFiscal),
    bankCount: useBankPendingCount(isReady && hasBanks),
    crmStatuses: useCrmStatuses(isReady).statuses,
  }
}
