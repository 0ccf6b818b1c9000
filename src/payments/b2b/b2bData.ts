import { useState } from 'react'
import { findOrderThread } from '@/conversations/chatsData'
import { at } from '@/core/api/contract'
import { isRefusal } from '@/core/api/failures'
import { useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { fetchFile } from '@/core/files'
import type { OrderRecord } from '@/orders/order'
import { orderAddress } from '@/orders/orderData'
import {
  type B2bInvoiceContent,
  type B2bInvoiceDraft,
  type B2bProduct,
  b2bTotals,
  type InvoiceRecord,
  invoiceFileName,
  isB2b,
} from '../invoice'
import { amongInvoices, readInvoicePdf } from '../invoices/invoiceData'
import '../paymentsContract'
import type { Making } from '../useMadeOnce'

export type InvoicedOrder = Pick<OrderRecord, 'id' | 'order_id' | 'marketplace'>

/** The first fresh draft: one from an earlier opening would bring back an old invoice, a later one erase the form. */
export function useB2bDraft(order: InvoicedOrder | undefined) {
  const address = order
    ? at('/api/orders/:id/b2b-invoice', { id: order.id, marketplace: order.marketplace })
    : '/api/b2b-invoice/draft'
  const { data, error, isValidating, mutate } = useRead(address, { dedupingInterval: 0 })
  const [draft, setDraft] = useState<B2bInvoiceDraft>()
  if (!draft && data && !error && !isValidating) setDraft(data)
  return { data: draft, error: isValidating ? undefined : error, mutate }
}

export const lookUpFirm = (code: string) => readOnce(at('/api/edr/:code', { code }))
export const forgetPayer = (id: number) => sendJson('DELETE', at('/api/b2b-payers/:id', { id }))

export function useB2bProducts(text: string | null): B2bProduct[] {
  const address = text && text.length >= 2 ? at('/api/b2b-invoice/products', { q: text }) : null
  return useRead(address).data?.items ?? []
}

async function postForPdf(address: string, body: object): Promise<Blob> {
  const init = { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) }
  return (await fetchFile(address, init)).blob
}

/** Saves the order's one invoice, so asking again does no harm. */
export async function makeOrderInvoice(order: InvoicedOrder, content: B2bInvoiceContent): Promise<File> {
  const pdf = await postForPdf(`${orderAddress(order.id)}/b2b-invoice`, { marketplace: order.marketplace, ...content })
  return new File([pdf], invoiceFileName(order.order_id), { type: 'application/pdf' })
}

export type NewB2bInvoice = B2bInvoiceContent & { shop_id: number }
export const newB2bInvoice = (body: NewB2bInvoice): Making<NewB2bInvoice, InvoiceRecord, Blob> => ({
  ...amongInvoices(body),
  body,
  send: () => postForPdf('/api/b2b-invoice', body),
  sumOf: (sent) => b2bTotals(sent).total,
  isMade: (invoice, sent) =>
    isB2b(invoice) && invoice.amount === b2bTotals(sent).total && invoice.customer_name === sent.payer.name.trim(),
  fromRecord: ({ id }) => readInvoicePdf(id),
})

/** Whoever may not see the chats has none to send into. */
export async function findOrderChat(orderId: number): Promise<number | null> {
  try {
    return await findOrderThread(orderId)
  } catch (problem) {
    if (isRefusal(problem) && problem.status < 500) return null
    throw problem
  }
}
