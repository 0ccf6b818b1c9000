/*
 * Reads the finance report, the expenses and the bank balances for the money sheets.
 */
import { at } from '@/core/api/contract'
import { refreshKeys, useRead } from '@/core/api/reads'
import '@/finance/financeContract'
import type { DateRange } from '@/finance/financePeriods'
import type { PnlGrouping } from '@/finance/pnl'
import '@/shops/shopsContract'

/**
 * The grouping belongs to the report's address alone, so changing it leaves the expenses request
 * as it was.
 */
export function useFinance([from, to]: DateRange, group: PnlGrouping) {
  const report = useRead(at('/api/finance/pnl', { from, to, group }))
  const expenses = useRead(at('/api/expenses', { from, to }))
  // If both reads fail, the report's error is the one passed on.
  return { report: report.data, expenses: expenses.data, error: report.error ?? expenses.error }
}

export const refreshFinance = () => refreshKeys('/api/finance/pnl', '/api/expenses')

export const useBalances = () =>
  useRead('/api/mono/balances', {
    // Asks again every 3 seconds until each account is cached or has an error. An empty list stops
    // the polling at once, and having no answer yet keeps it going.
    refreshInterval: (known) => (known?.items.every(({ cached, error }) => cached || error) ? 0 : 3_000),
  })
