/*
 * Connects finance screens to the server: hooks read figures for a pair of days or for a year,
 * senders change expenses and tax groups, and two downloads save files. Adding or deleting an
 * expense hands the expense list and the report addresses to `thenRefreshed`, since an expense
 * changes both. Changing one is only sent; `expenseIn` hands the same addresses to `recordIn`.
 */
import { at } from '@/core/api/contract'
import { rereadKeys, thenRefreshed } from '@/core/api/freshReads'
import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { recordIn } from '@/core/api/sharedRecord'
import { useFeed } from '@/core/api/useFeed'
import { authDownload } from '@/core/files'
import { canSeePage } from '@/core/rights'
import { kyivToday } from '@/core/time'
import '@/production/productionContract'
import { wideDays } from './chargeDays'
import type { ExpenseRecord } from './expense'
import type { ExpenseBody } from './financeContract'
import './financeContract'
import type { DateRange } from './financePeriods'
import type { PnlGrouping } from './pnl'
import type { TaxGroup } from './singleTax'

export const usePnl = ([from, to]: DateRange, group: PnlGrouping) =>
  useFeed(at('/api/finance/pnl', { from, to, group }))

/**
 * With a deduping interval of zero, a repeated read isn't folded into one made a moment before.
 */
export const useNoCogs = ([from, to]: DateRange) =>
  useRead(at('/api/finance/no-cogs', { from, to }), { dedupingInterval: 0 })

export const downloadWorkbook = ([from, to]: DateRange) =>
  authDownload(at('/api/accounting/export.xlsx', { from, to }), 'buhgalteru.xlsx')

/** Only for the categories that it concerns, and for whoever may see «Виробництво». */
export function useMadeCosts(category: string, [from, to]: DateRange) {
  // The hook has to run on every render, so a question that isn't asked becomes a null address
  // instead of a skipped call. For «ads» the result is undefined, which `expenseNote` accepts as
  // no made costs.
  const isAsked = (category === 'salary' || category === 'rent') && canSeePage('production')
  return useRead(isAsked ? at('/api/production/expenses', { from, to }) : null).data?.production
}

export const useExpenses = ([from, to]: DateRange) => useFeed(at('/api/expenses', { from, to }))

const EXPENSES = '/api/expenses'
const REPORTS = ['/api/finance/pnl', '/api/kpi?']
export const rereadExpenses = () => rereadKeys(EXPENSES, ...REPORTS)

/** Somebody may have moved it to other days than those on the page. */
export function expenseIn<T extends object>(expense: ExpenseRecord, formOf: (expense: ExpenseRecord) => T) {
  // The range is worked out from the expense itself and today in Kyiv, and the record is then
  // picked by its id.
  const [from, to] = wideDays(expense, kyivToday())
  return recordIn(at('/api/expenses', { from, to }), expense.id, ({ items }) => items, formOf, EXPENSES, ...REPORTS)
}
/**
 * No refresh is tied to this one: whoever calls it must see to the lists and reports, which
 * `rereadExpenses` covers.
 */
export const changeExpense = (id: number, expense: ExpenseBody) =>
  sendJson('PUT', at('/api/expenses/:id', { id }), expense)
/** A new one. Its form closes over a list that shows it: what seems not to be there would be entered again. */
export const saveExpense = (expense: ExpenseBody) =>
  thenRefreshed(sendJson('POST', EXPENSES, expense), EXPENSES, ...REPORTS)
export const deleteExpense = (id: number) =>
  thenRefreshed(sendJson('DELETE', at('/api/expenses/:id', { id })), EXPENSES, ...REPORTS)

export const useSingleTax = (year: number) => useFeed(at('/api/finance/single-tax', { year }))

export const saveTaxGroup = (shop_id: number, group: TaxGroup | null, year: number) =>
  thenRefreshed(sendJson('PUT', '/api/finance/single-tax/group', { shop_id, group, year }), '/api/finance/single-tax')
export const downloadLedger = (shopId: number, year: number) =>
  authDownload(at('/api/finance/single-tax/ledger.csv', { shop_id: shopId, year }), 'oblik-dohodiv.csv')
