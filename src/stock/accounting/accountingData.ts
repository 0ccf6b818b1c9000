import { type AnswerTo, at } from '@/core/api/contract'
import { rereadKeys, useRead } from '@/core/api/reads'
import { sendForm, sendJson } from '@/core/api/requests'
import { formWith } from '@/core/api/upload'
import { authDownload } from '@/core/files'
import type { NewReceipt, SupplierOpeningPreview, SupplierOpeningResult } from '../accounting'
import { askForDates } from '../batchData'
import '../stockContract'
import { changingStock } from '../stockData'

const BOOK = '/api/accounting'
const CALM = { revalidateOnFocus: false }
const changing = <T>(write: Promise<T>) => changingStock(write, BOOK)

/** After a lost answer. */
export const rereadAccounting = () => rereadKeys(BOOK, '/api/master-stock')

export const useSuppliers = () => useRead('/api/accounting/suppliers', CALM)
export const useSupplier = (id: number) => useRead(at('/api/accounting/suppliers/:id', { id }), CALM)
export const useReceipts = () => useRead('/api/accounting/receipts', CALM)
export const useReceipt = (id: number) => useRead(at('/api/accounting/receipts/:id', { id }), CALM)

export async function postReceipt(receipt: NewReceipt) {
  const posted = await changing(sendJson('POST', '/api/accounting/receipts', receipt))
  void askForDates(receipt.lines.map(({ sku }) => sku))
  return posted
}
export const cancelReceipt = (id: number) =>
  changing(sendJson('POST', at('/api/accounting/receipts/:id/cancel', { id })))

export const recordPayment = (supplierId: number, payment: { amount: number; paid_at: string; note: string | null }) =>
  changing(sendJson('POST', at('/api/accounting/suppliers/:id/payments', { id: supplierId }), payment))
export const deletePayment = (id: number) => changing(sendJson('DELETE', at('/api/accounting/payments/:id', { id })))

const OPENING = '/api/accounting/suppliers/opening'
const sendDebts = <T extends AnswerTo<'POST', typeof OPENING>>(file: File, fields: { date: string; preview?: '1' }) =>
  sendForm(OPENING, formWith(file, fields)) as Promise<T>
export const previewOpeningDebts = (file: File, date: string) =>
  sendDebts<SupplierOpeningPreview>(file, { date, preview: '1' })
export const moveOpeningDebts = (file: File, date: string) => changing(sendDebts<SupplierOpeningResult>(file, { date }))

export interface TurnoverQuery {
  from: string
  to: string
  q: string
}
const queryText = ({ from, to, q }: TurnoverQuery) => `from=${from}&to=${to}${q && `&q=${encodeURIComponent(q)}`}`

export const useTurnover = (query: TurnoverQuery) =>
  useRead(at('/api/accounting/turnover', { ...query }), { ...CALM, keepPreviousData: true })
export const downloadTurnover = (query: TurnoverQuery) =>
  authDownload(`/api/accounting/turnover.csv?${queryText(query)}`, 'oborotna-vidomist.csv')
