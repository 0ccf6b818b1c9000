import { useRef } from 'react'
import { canSeeBank, isFieldHidden } from '@/core/rights'
import { useShops } from '@/core/shop'
import { useLastKnown } from '@/core/useLastKnown'
import type { OrderSummaryRecord } from '../order'
import { useAwaitingReceipts, useBankPendingCount, useCrmStatuses, useOrderSummary } from '../orderListData'
import { type OrderFilters, periodDays } from './filters'

const CONNECTIONS = ['has_fiscal', 'has_mono', 'has_novapay'] as const

/** Counters and choices around the list. None is asked for before the first rows are there. */
export function useSideFacts(marketplace: string, filters: OrderFilters, isSyncing: boolean, isReady: boolean) {
  const { shops } = useShops()
  const days = periodDays(filters.period)
  const has = useLastKnown('shops_have', shops && CONNECTIONS.filter((key) => shops.some((shop) => shop[key])).join())
  const hasFiscal = has.includes('has_fiscal')
  const hasMono = canSeeBank() && has.includes('has_mono')
  const hasBanks = hasMono || (canSeeBank() && has.includes('has_novapay'))
  const { data, error, mutate } = useOrderSummary(marketplace, filters.period, days, isSyncing, isReady)
  const last = useRef<{ data: OrderSummaryRecord; period: string }>(undefined)
  if (data) last.current = { data, period: filters.period }
  const isSummaryFailed = !data && error !== undefined
  // Another period's sums stand in while the answer is awaited, never for one that failed.
  const known = isSummaryFailed ? undefined : last.current
  const { statuses, isKnown } = useCrmStatuses(isReady)
  return {
    days,
    hasFiscal,
    hasMono,
    hasBanks,
    summary: known?.data,
    /** Once the owner has hidden it, the next answer leaves it out. */
    seesTurnover: !isFieldHidden('revenue') && (!known || known.data.revenue !== undefined),
    /** Whose sums those are. */
    summaryPeriod: known?.period ?? filters.period,
    isSummaryFailed,
    rereadSummary: mutate,
    awaitingCount: useAwaitingReceipts(marketplace, filters.period, days, isReady && hasFiscal),
    bankCount: useBankPendingCount(isReady && hasBanks),
    crmStatuses: statuses,
    /** The list is filtered by a status that somebody has deleted: no control could switch it off. */
    isCrmStatusGone: isKnown && filters.crmStatus !== null && !statuses.some(({ id }) => id === filters.crmStatus),
  }
}
