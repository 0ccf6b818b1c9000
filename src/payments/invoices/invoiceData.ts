import { at } from '@/core/api/contract'
import { ApiError, UNCLEAR_ANSWER_TEXT } from '@/core/api/failures'
import { thenRefreshed } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'
import { ofShop, readOnce, sendJson } from '@/core/api/requests'
import { useFeed } from '@/core/api/useFeed'
import { fetchFile } from '@/core/files'
import { toHundredths } from '@/core/format'
import { tellIfHidden } from '@/core/tellIfHidden'
import { untilPapersMade } from '@/orders/paidRequest'
import { type InvoiceRecord, isB2b, isSettled, type NewCardInvoice } from '../invoice'
import '../paymentsContract'
import { type Making, untilLongestLook } from '../useMadeOnce'

const INVOICES = '/api/invoices'

export const useInvoices = (status: string | null) =>
  useFeed(at(INVOICES, { status: status ?? '' }), { refreshInterval: 30_000 })

const untilSettled = (invoice: InvoiceRecord | undefined) => (invoice && isSettled(invoice) ? 0 : 15_000)
export const useInvoice = (id: number) => useRead(at('/api/invoices/:id', { id }), { refreshInterval: untilSettled })

export const refreshInvoices = () => refreshKeys(INVOICES)

async function readNewest({ shop_id }: { shop_id: number }) {
  return (await readOnce(INVOICES, { headers: ofShop(shop_id), signal: untilLongestLook() })).items
}
/** How a new invoice is looked for when its answer gets lost. */
export const amongInvoices = (body: { shop_id: number }) => ({
  before: readNewest(body).catch(() => null),
  readNewest,
  nameOf: ({ number }: InvoiceRecord) => number,
})

export const tellIfInvoiceHidden = <Body extends { shop_id: number }, Made>({
  body,
  isMade,
}: Making<Body, InvoiceRecord, Made>) =>
  tellIfHidden('Рахунок створено', body.shop_id, async () => {
    const { items } = await readOnce(INVOICES)
    return (await Promise.all(items.map((invoice) => isMade(invoice, body)))).includes(true)
  })

export const newCardInvoice = (body: NewCardInvoice): Making<NewCardInvoice, InvoiceRecord, InvoiceRecord> => ({
  ...amongInvoices(body),
  body,
  async send() {
    const invoice = await sendJson('POST', INVOICES, body)
    if (!invoice.id) throw new ApiError(200, UNCLEAR_ANSWER_TEXT)
    return invoice
  },
  sumOf: ({ amount }) => amount,
  isMade: (invoice, { amount, description }) =>
    !isB2b(invoice) && invoice.amount === toHundredths(amount) && invoice.description === description,
  fromRecord: (invoice) => invoice,
})

export type InvoiceChange = 'refresh-status' | 'cancel' | 'mark-paid'

/** A refusal is news too: the buyer may have paid meanwhile. */
export async function changeInvoice(id: number, change: InvoiceChange) {
  if (change === 'mark-paid') await untilPapersMade()
  return thenRefreshed(sendJson('POST', at(`/api/invoices/:id/${change}`, { id })), INVOICES, '/api/orders')
}
/** For one whose answer says that it was marked by hand. */
export const unmarkInvoice = (id: number) =>
  thenRefreshed(sendJson('POST', at('/api/invoices/:id/mark-paid', { id }), { unset: true }), INVOICES)
export async function deleteInvoice(id: number) {
  try {
    await sendJson('DELETE', at('/api/invoices/:id', { id }))
  } finally {
    void refreshInvoices()
  }
}

export const readInvoicePdf = async (id: number) => (await fetchFile(`${INVOICES}/${id}/b2b-pdf`)).blob
