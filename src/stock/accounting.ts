import { formatUah, parseAmount } from '@/core/format'
import { kyivToday } from '@/core/time'
import { unnamedProblem } from './keyedRows'
import { type PricedLine, parseWhole } from './typed'

/** The records and rules of the goods accounting. A sum that this person may not see is null. */

type Sum = number | null

export interface SupplierReceiptLine {
  sku: string
  name: string
  qty: number
  /** Of one piece, as entered. */
  price: Sum
  /** Of one piece, with its share of the delivery. */
  unit_cost: Sum
  sold?: number
  /** Sent back to the supplier, and not owed for. */
  returned?: number
}
export interface SupplierReceiptRecord {
  id: number
  supplier: string
  doc_no: string | null
  doc_date: string
  status: 'posted' | 'canceled'
  lines: number
  total: Sum
  delivery_cost: Sum
  sum: Sum
  items?: SupplierReceiptLine[]
}
export interface PostedReceipt {
  lines: number
  total: Sum
  delivery_cost: Sum
  supplier: string
  debt: Sum
}

export interface SupplierRecord {
  id: number
  name: string
  receipts: number
  last_receipt: string
  /** Below 0: the supplier holds a prepayment. */
  debt: Sum
}
export interface SupplierList {
  items: SupplierRecord[]
  total_debt: Sum
}
export interface SupplierPaymentRecord {
  id: number
  amount: Sum
  paid_at: string
  note: string | null
}
/** Without its number: that is in the address. */
export interface SupplierCardRecord extends Pick<SupplierRecord, 'name' | 'debt'> {
  billed: Sum
  paid: Sum
  /** How many of the purchases are raw materials of the production. */
  raw_purchases: number
  receipts_list: SupplierReceiptRecord[]
  payments: SupplierPaymentRecord[]
}
export interface SupplierOpeningResult {
  suppliers: number
  replaced?: number
}
export interface SupplierOpeningPreview {
  count: number
  we_owe: number
  prepaid: number
  items: { name: string; debt: number }[]
}

export const TURNOVER_COLUMNS = [
  { key: 'start', label: 'На початок' },
  { key: 'in', label: 'Надійшло' },
  { key: 'sold', label: 'Продано' },
  { key: 'returned', label: 'Повернено' },
  { key: 'adjust', label: 'Коригування' },
  { key: 'end', label: 'На кінець' },
] as const
export type TurnoverColumn = (typeof TURNOVER_COLUMNS)[number]['key']
export interface TurnoverRow extends Record<TurnoverColumn, number> {
  sku: string
  name: string
}
export interface TurnoverReport {
  has_stock: boolean
  rows: TurnoverRow[]
  totals?: Record<TurnoverColumn, number> & Partial<Record<`${TurnoverColumn}_sum`, number>>
  no_cost: number
  note: string
}

export const ACCOUNTING_TABS = [
  ['receipt', 'Новий прихід'],
  ['receipts', 'Накладні'],
  ['suppliers', 'Постачальники й борги'],
  ['turnover', 'Оборотна відомість'],
  ['migrate', 'Перенос з 1С / BAS'],
] as const
export type AccountingTab = (typeof ACCOUNTING_TABS)[number][0]

export const bookMoney = (sum: Sum | undefined, digits: 'exact' | 'rate' = 'exact') =>
  sum === null ? '—' : formatUah(sum ?? 0, { unit: 'грн', digits })
/** Whether it is a debt or an overpayment is said in words beside it. */
export const debtMoney = (debt: Sum) => bookMoney(debt && Math.abs(debt))

export const MOST_RECEIPT_LINES = 300
export interface ReceiptLineForm extends PricedLine {
  sku: string
  name: string
  qty: string
}
export const BLANK_RECEIPT_LINE: ReceiptLineForm = { sku: '', name: '', qty: '', price: '' }
interface ReceiptForm {
  supplier: string
  docNo: string
  /** Empty: today. */
  docDate: string
  delivery: string
  lines: readonly ReceiptLineForm[]
}
export interface NewReceipt {
  supplier_name: string
  doc_no: string | null
  doc_date: string
  delivery_cost: number
  /** `unit_cost` is the price as typed, without delivery. */
  lines: { sku: string; qty: number; unit_cost: number }[]
}

/** What is booked has happened: a later day can only be a slip of the keyboard. */
export const dayProblem = (day: string) => (day > kyivToday() ? 'Дата не може бути пізнішою за сьогоднішню' : null)

const countingLines = ({ lines }: ReceiptForm) => lines.filter(({ sku }) => sku.trim())
export const lineSum = ({ qty, price }: ReceiptLineForm) => (parseWhole(qty) ?? 0) * (parseAmount(price) ?? 0)
export const receiptTotal = (form: ReceiptForm) =>
  countingLines(form).reduce((sum, line) => sum + lineSum(line), parseAmount(form.delivery) ?? 0)

/** The receipt to post, or the first thing that is wrong with the form. */
export function readReceiptForm(form: ReceiptForm): NewReceipt | string {
  const lines = countingLines(form).map(({ sku, qty, price }) => ({
    sku: sku.trim(),
    qty: parseWhole(qty) ?? 0,
    unit_cost: parseAmount(price) ?? 0,
  }))
  const uncounted = lines.find(({ qty }) => qty <= 0)
  const unnamed = unnamedProblem(form.lines, BLANK_RECEIPT_LINE)
  if (!form.supplier.trim()) return 'Вкажіть постачальника'
  if (lines.length === 0) return 'Додайте хоча б один товар'
  if (unnamed) return unnamed
  const problem = dayProblem(form.docDate)
  if (problem) return problem
  if (uncounted) return `Кількість для ${uncounted.sku} — ціле число більше 0`
  return {
    supplier_name: form.supplier.trim(),
    doc_no: form.docNo.trim() || null,
    doc_date: form.docDate || kyivToday(),
    delivery_cost: parseAmount(form.delivery) ?? 0,
    lines,
  }
}

export const receiptTitle = ({ doc_no }: SupplierReceiptRecord) => `Прибуткова накладна${doc_no ? ` № ${doc_no}` : ''}`

type Settlement = { id: number; date: string } & (
  | { receipt: SupplierReceiptRecord }
  | { payment: SupplierPaymentRecord }
)
/** The receipts in force and the payments, the latest first. */
export function settlementsOf({ receipts_list, payments }: SupplierCardRecord): Settlement[] {
  const receipts = receipts_list.filter(({ status }) => status === 'posted')
  return [
    ...receipts.map((receipt) => ({ id: receipt.id, date: receipt.doc_date ?? '', receipt })),
    ...payments.map((payment) => ({ id: payment.id, date: payment.paid_at ?? '', payment })),
  ].sort((a, b) => b.date.localeCompare(a.date) || b.id - a.id)
}
