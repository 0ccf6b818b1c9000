import { at } from '@/core/api/contract'
import { rereadKeys } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { ExpenseFields } from '@/finance/expense'
import '@/finance/financeContract'
import type { DateRange } from '@/finance/financePeriods'
import type { PnlGrouping } from '@/finance/pnl'
import '@/shops/shopsContract'

const FINANCE = ['/api/finance/pnl', '/api/expenses']

export function useFinance([from, to]: DateRange, group: PnlGrouping) {
  const report = useRead(at('/api/finance/pnl', { from, to, group }))
  const expenses = useRead(at('/api/expenses', { from, to }))
  return { report: report.data, expenses: expenses.data, error: report.error ?? expenses.error }
}

export const refreshFinance = () => refreshKeys(...FINANCE)
export const rereadFinance = () => rereadKeys(...FINANCE)

type NewExpense = Omit<ExpenseFields, 'comment' | 'marketplace'> & { comment: string | null }

export async function addExpense(expense: NewExpense) {
  await sendJson('POST', '/api/expenses', expense)
  void refreshFinance()
  // The form closes over the new list: else the expense seems not to be there, and is entered again.
  await refreshKeys('/api/expenses')
}

export async function deleteExpense(id: number) {
  await sendJson('DELETE', at('/api/expenses/:id', { id }))
  await refreshFinance()
}

export const useBalances = () =>
  useRead('/api/mono/balances', {
    refreshInterval: (known) => (known?.items.every(({ cached, error }) => cached || error) ? 0 : 3_000),
  })
