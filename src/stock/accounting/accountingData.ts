import { at } from '@/core/api/contract'
import { rereadKeys, useRead } from '@/core/api/reads'
import { sendForm, sendJson, type WriteMethod } from '@/core/api/requests'
import { formWith } from '@/core/api/upload'
import { authDownload } from '@/core/files'
import type { NewReceipt, SupplierOpeningPreview } from '../accounting'
import '../stockContract'
import { changingStock } from '../stockData'

const BOOK = '/api/accounting'
const CALM = { revalidateOnFocus: false }
const send = (method: WriteMethod, address: string, body?: object) =>
  changingStock(sendJson(method, address, body), BOOK)

/** After a lost answer. */
export const rereadAccounting = () => rereadKeys(BOOK, '/api/master-stock')

export const useSuppliers = () => useRead('/api/accounting/suppliers', CALM)
export const useSupplier = (id: number) => useRead(at('/api/accounting/suppliers/:id', { id }), CALM)
export const useReceipts = () => useRead('/api/accounting/receipts', CALM)
export const useReceipt = (id: number) => useRead(at('/api/accounting/receipts/:id', { id }), CALM)

export const postReceipt = (receipt: NewReceipt) =>
  changingStock(sendJson('POST', '/api/accounting/receipts', receipt), BOOK)
export const cancelReceipt = (id: number) => send('POST', `/api/accounting/receipts/${id}/cancel`)

export const recordPayment = (supplierId: number, payment: { amount: number; paid_at: string; note: string | null }) =>
  send('POST', `/api/accounting/suppliers/${supplierId}/payments`, payment)
export const deletePayment = (id: number) => send('DELETE', `/api/accounting/payments/${id}`)

const OPENING = '/api/accounting/suppliers/opening'
export const previewOpeningDebts = (file: File, date: string) =>
  sendForm<SupplierOpeningPreview>(OPENING, formWith(file, { date, preview: '1' }))
export const moveOpeningDebts = (file: File, date: string) =>
  changingStock(sendForm<{ suppliers: number; replaced?: number }>(OPENING, formWith(file, { date })), BOOK)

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
