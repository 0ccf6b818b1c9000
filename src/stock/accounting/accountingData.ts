import { formWithChosen } from '@/core/api/chosenFile'
import { type AnswerTo, at } from '@/core/api/contract'
import { rereadKeys } from '@/core/api/freshReads'
import { useRead } from '@/core/api/reads'
import { readOnce, sendForm, sendJson } from '@/core/api/requests'
import { authDownload } from '@/core/files'
import { ifUnchanged } from '@/core/ifUnchanged'
import type { Fact } from '@/core/seen'
import {
  bookMoney,
  type NewReceipt,
  type SupplierCardRecord,
  type SupplierOpeningPreview,
  type SupplierOpeningResult,
} from '../accounting'
import { askForDates } from '../batchData'
import '../stockContract'
import { changingStock } from '../stockData'

const BOOK = '/api/accounting'
const CALM = { revalidateOnFocus: false }
const changing = <T>(write: Promise<T>) => changingStock(write, BOOK)

/** After a lost answer. */
export const rereadAccounting = () => rereadKeys(BOOK, '/api/master-stock')

export const useSuppliers = () => useRead('/api/accounting/suppliers', CALM)
const supplierUrl = (id: number) => at('/api/accounting/suppliers/:id', { id })
export const useSupplier = (id: number) => useRead(supplierUrl(id), CALM)
export const useReceipts = () => useRead('/api/accounting/receipts', CALM)
export const useReceipt = (id: number) => useRead(at('/api/accounting/receipts/:id', { id }), CALM)

export async function postReceipt(receipt: NewReceipt) {
  const posted = await changing(sendJson('POST', '/api/accounting/receipts', receipt))
  void askForDates(receipt.lines.map(({ sku }) => sku))
  return posted
}
export const cancelReceipt = (id: number) =>
  changing(sendJson('POST', at('/api/accounting/receipts/:id/cancel', { id })))

const PAID: Fact<SupplierCardRecord> = ['Оплачено', ({ paid }) => bookMoney(paid)]
export function recordPayment(
  id: number,
  seen: SupplierCardRecord,
  payment: { amount: number; paid_at: string; note: string | null },
) {
  const address = at('/api/accounting/suppliers/:id/payments', { id })
  return changing(ifUnchanged(PAID, seen, readOnce(supplierUrl(id)), () => sendJson('POST', address, payment)))
}
export const deletePayment = (id: number) => changing(sendJson('DELETE', at('/api/accounting/payments/:id', { id })))

const OPENING = '/api/accounting/suppliers/opening'
const sendDebts = async <T extends AnswerTo<'POST', typeof OPENING>>(
  file: File,
  fields: { date: string; preview?: '1' },
) => (await sendForm(OPENING, await formWithChosen(file, fields))) as T
export const previewOpeningDebts = (file: File, date: string) =>
  sendDebts<SupplierOpeningPreview>(file, { date, preview: '1' })
export const moveOpeningDebts = (file: File, date: string) => changing(sendDebts<SupplierOpeningResult>(file, { date }))

interface TurnoverQuery {
  from: string
  to: string
  q: string
}
const queryText = ({ from, to, q }: TurnoverQuery) => `from=${from}&to=${to}${q && `&q=${encodeURIComponent(q)}`}`

export const useTurnover = (query: TurnoverQuery) =>
  useRead(at('/api/accounting/turnover', { ...query }), { ...CALM, keepPreviousData: true })
export const downloadTurnover = (query: TurnoverQuery) =>
  authDownload(`/api/accounting/turnover.csv?${queryText(query)}`, 'oborotna-vidomist.csv')
