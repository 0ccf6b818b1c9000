/*
 * Holds the reads and writes of supplier accounting. Reads are hooks that components call while
 * rendering. Writes that change the books pass through one wrapper, which ties them to the
 * accounting addresses as well as to stock, because a receipt moves both goods and debt. Two of
 * the writes are guarded by a fresh read: a receipt against being entered twice, a payment against
 * a card that has changed since it was shown.
 */
import { formWithChosen } from '@/core/api/chosenFile'
import { type AnswerTo, at } from '@/core/api/contract'
import { rereadKeys } from '@/core/api/freshReads'
import { useRead } from '@/core/api/reads'
import { readOnce, sendForm, sendJson } from '@/core/api/requests'
import { askFirst } from '@/core/askFirst'
import { authDownload } from '@/core/files'
import { normKey } from '@/core/format'
import { ifUnchanged } from '@/core/ifUnchanged'
import type { Fact } from '@/core/seen'
import {
  bookMoney,
  type NewReceipt,
  type SupplierCardRecord,
  type SupplierOpeningPreview,
  type SupplierOpeningResult,
  type SupplierReceiptRecord,
} from '../accounting'
import { askForDates } from '../batchData'
import { fullDay } from '../expiry'
import '../stockContract'
import { changingStock } from '../stockData'

/**
 * The common start of the accounting addresses, used to name them as a group when they are to be
 * read again.
 */
const BOOK = '/api/accounting'
/**
 * Returning to the window doesn't start a new read.
 */
const CALM = { revalidateOnFocus: false }
const changing = <T>(write: Promise<T>) => changingStock(write, BOOK)

/** After a lost answer. */
export const rereadAccounting = () => rereadKeys(BOOK, '/api/master-stock')

export const useSuppliers = () => useRead('/api/accounting/suppliers', CALM)
/**
 * Shared by the hook and by recordPayment, so that the fresh card is read from the same address as
 * the one on screen.
 */
const supplierUrl = (id: number) => at('/api/accounting/suppliers/:id', { id })
export const useSupplier = (id: number) => useRead(supplierUrl(id), CALM)
export const useReceipts = () => useRead('/api/accounting/receipts', CALM)
export const useReceipt = (id: number) => useRead(at('/api/accounting/receipts/:id', { id }), CALM)

/** Entered twice, an invoice doubles goods and debt without a word. */
export async function isReceiptMeant({ supplier_name, doc_no }: NewReceipt): Promise<boolean> {
  // Without a document number there is nothing to compare, so the receipt goes ahead without a
  // read.
  if (!doc_no) return true
  const { items } = await readOnce('/api/accounting/receipts')
  // Supplier and number must both match, as two suppliers may each have an invoice 7. A canceled
  // receipt doesn't count, so its invoice can be entered again without a question.
  const isSame = (receipt: SupplierReceiptRecord) =>
    receipt.status === 'posted' &&
    normKey(receipt.supplier) === normKey(supplier_name) &&
    normKey(receipt.doc_no ?? '') === normKey(doc_no)
  const posted = items.find(isSame)
  if (!posted) return true
  const title = `Накладну № ${doc_no} від ${fullDay(posted.doc_date)} уже проведено. Провести ще одну?`
  return askFirst({ title, text: `${supplier_name}: товар і борг додадуться вдруге.`, verb: 'Провести ще одну' })
}

export async function postReceipt(receipt: NewReceipt) {
  const posted = await changing(sendJson('POST', '/api/accounting/receipts', receipt))
  // Asked only after the receipt is posted, and not awaited, so the caller gets its answer without
  // waiting for the dates.
  void askForDates(receipt.lines.map(({ sku }) => sku))
  return posted
}
export const cancelReceipt = (id: number) =>
  changing(sendJson('POST', at('/api/accounting/receipts/:id/cancel', { id })))

const PAID: Fact<SupplierCardRecord> = ['Оплачено', ({ paid }) => bookMoney(paid)]
/**
 * Compares the paid total on the card the user saw with a fresh one: 500 then and 700 now means
 * another payment came in between. The POST sits in a function, so it isn't sent before
 * ifUnchanged calls it.
 */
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
/**
 * One address serves both the trial and the real run; the preview field decides which, and the
 * caller names the matching answer type.
 */
const sendDebts = async <T extends AnswerTo<'POST', typeof OPENING>>(
  file: File,
  fields: { date: string; preview?: '1' },
) => (await sendForm(OPENING, await formWithChosen(file, fields))) as T
/**
 * Not wrapped in changing, since a preview is no change to the books.
 */
export const previewOpeningDebts = (file: File, date: string) =>
  sendDebts<SupplierOpeningPreview>(file, { date, preview: '1' })
export const moveOpeningDebts = (file: File, date: string) => changing(sendDebts<SupplierOpeningResult>(file, { date }))

interface TurnoverQuery {
  from: string
  to: string
  q: string
}
/**
 * An empty search leaves q out altogether; "a b" becomes "&q=a%20b".
 */
const queryText = ({ from, to, q }: TurnoverQuery) => `from=${from}&to=${to}${q && `&q=${encodeURIComponent(q)}`}`

/**
 * The former answer stays while the next query loads, so the report doesn't vanish at each change
 * of search or period.
 */
export const useTurnover = (query: TurnoverQuery) =>
  useRead(at('/api/accounting/turnover', { ...query }), { ...CALM, keepPreviousData: true })
export const downloadTurnover = (query: TurnoverQuery) =>
  authDownload(`/api/accounting/turnover.csv?${queryText(query)}`, 'oborotna-vidomist.csv')
