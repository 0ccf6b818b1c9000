import { refreshKeys, rereadKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { useFeed } from '@/core/api/useFeed'
import { authDownload } from '@/core/files'
import type { ExpenseFields, ExpenseList, ExpenseRecord } from './expense'
import type { DateRange } from './financePeriods'
import type { NoCogsItem, PnlGrouping, PnlReport } from './pnl'
import type { SingleTaxReport, TaxGroup } from './singleTax'

const rangeQuery = ([from, to]: DateRange) => `from=${from}&to=${to}`

export const usePnl = (range: DateRange, group: PnlGrouping) =>
  useFeed<PnlReport>(`/api/finance/pnl?${rangeQuery(range)}&group=${group}`)

export const useNoCogs = (range: DateRange) =>
  useRead<{ items: NoCogsItem[] }>(`/api/finance/no-cogs?${rangeQuery(range)}`, { dedupingInterval: 0 })

export const downloadWorkbook = (range: DateRange) =>
  authDownload(`/api/accounting/export.xlsx?${rangeQuery(range)}`, 'buhgalteru.xlsx')

export const useExpenses = (range: DateRange) => useFeed<ExpenseList>(`/api/expenses?${rangeQuery(range)}`)

const WITH_EXPENSES = ['/api/expenses', '/api/finance/pnl', '/api/kpi?']
export const rereadExpenses = () => rereadKeys(...WITH_EXPENSES)

/** As it is now; none, when it was moved by more than a year. */
export async function readExpense({ id, date }: ExpenseRecord) {
  const year = Number(date.slice(0, 4))
  const { items } = await readOnce<ExpenseList>(
    `/api/expenses?${rangeQuery([`${year - 1}-01-01`, `${year + 1}-12-31`])}`,
  )
  return items.find((expense) => expense.id === id)
}

/** An amount that is no number goes as null: the server says what is wrong with it. */
export type ExpenseBody = Omit<ExpenseFields, 'amount'> & { amount: number | null }

export async function saveExpense(id: number | undefined, body: ExpenseBody) {
  await (id ? sendJson('PUT', `/api/expenses/${id}`, body) : sendJson('POST', '/api/expenses', body))
  refreshKeys(...WITH_EXPENSES)
}
export async function deleteExpense(id: number) {
  await sendJson('DELETE', `/api/expenses/${id}`)
  refreshKeys(...WITH_EXPENSES)
}

export const useSingleTax = (year: number) => useFeed<SingleTaxReport>(`/api/finance/single-tax?year=${year}`)

export async function saveTaxGroup(shop_id: number, group: TaxGroup | null) {
  await sendJson('PUT', '/api/finance/single-tax/group', { shop_id, group })
  await refreshKeys('/api/finance/single-tax')
}
export const downloadLedger = (shopId: number, year: number) =>
  authDownload(`/api/finance/single-tax/ledger.csv?shop_id=${shopId}&year=${year}`, 'oblik-dohodiv.csv')
