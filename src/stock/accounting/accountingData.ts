import { rereadKeys, useRead } from '@/core/api/reads'
import { sendForm, sendJson, type WriteMethod } from '@/core/api/requests'
import { formWith } from '@/core/api/upload'
import { authDownload } from '@/core/files'
import type {
  NewReceipt,
  PostedReceipt,
  SupplierCardRecord,
  SupplierList,
  SupplierOpeningPreview,
  SupplierReceiptRecord,
  TurnoverReport,
} from '../accounting'
import { changingStock } from '../stockData'

const BOOK = '/api/accounting'
const CALM = { revalidateOnFocus: false }
const send = <T>(method: WriteMethod, address: string, body?: object) =>
  changingStock(sendJson<T>(method, address, body), BOOK)

/** After a lost answer. */
export const rereadAccounting = () => rereadKeys(BOOK, '/api/master-stock')

export const useSuppliers = () => useRead<SupplierList>('/api/accounting/suppliers', CALM)
export const useSupplier = (id: number) => useRead<SupplierCardRecord>(`/api/accounting/suppliers/${id}`, CALM)
export const useReceipts = () => useRead<{ items: SupplierReceiptRecord[] }>('/api/accounting/receipts', CALM)
export const useReceipt = (id: number) => useRead<SupplierReceiptRecord>(`/api/accounting/receipts/${id}`, CALM)

export const postReceipt = (receipt: NewReceipt) => send<PostedReceipt>('POST', '/api/accounting/receipts', receipt)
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
  useRead<TurnoverReport>(`/api/accounting/turnover?${queryText(query)}`, { ...CALM, keepPreviousData: true })
export const downloadTurnover = (query: TurnoverQuery) =>
  authDownload(`/api/accounting/turnover.csv?${queryText(query)}`, 'oborotna-vidomist.csv')
