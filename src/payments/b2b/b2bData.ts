import { useState } from 'react'
import { findOrderThread } from '@/conversations/chatsData'
import { at } from '@/core/api/contract'
import { isRefusal } from '@/core/api/failures'
import { useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { useReadAnew } from '@/core/api/useReadAnew'
import { fetchFile } from '@/core/files'
import { readBefore } from '@/core/seen'
import type { OrderDetail } from '@/orders/order'
import { rereadOrder } from '@/orders/orderData'
import { orderAddress } from '@/orders/orderListData'
import { checkMoney } from '@/orders/seenOrder'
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

const draftAddress = ({ id, marketplace }: OrderDetail) => at('/api/orders/:id/b2b-invoice', { id, marketplace })

/** The first draft: a later one would erase the form. */
export function useB2bDraft(order: OrderDetail | undefined) {
  const address = order ? draftAddress(order) : '/api/b2b-invoice/draft'
  const { data, error, isValidating, mutate } = useReadAnew(address, { dedupingInterval: 0 })
  const [draft, setDraft] = useState<B2bInvoiceDraft>()
  if (!draft && data) setDraft(data)
  return { data: draft, error: isValidating ? undefined : error, mutate }
}

export const readB2bDraft = (order: OrderDetail) => readOnce(draftAddress(order))

export const lookUpFirm = (code: string) => readOnce(at('/api/edr/:code', { code }))
export const forgetPayer = (id: number) => sendJson('DELETE', at('/api/b2b-payers/:id', { id }))

export function useB2bProducts(text: string | null, shopId: number | undefined): B2bProduct[] {
  const address = text && text.length >= 2 ? at('/api/b2b-invoice/products', { q: text }) : null
  return useRead(address, { shopId }).data?.items ?? []
}

async function postForPdf(address: string, body: object): Promise<Blob> {
  const init = { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) }
  return (await fetchFile(address, init)).blob
}

/** Saves the order's one invoice, so asking again does no harm. `order` is the one that the form was filled by. */
export async function makeOrderInvoice(order: OrderDetail, content: B2bInvoiceContent): Promise<File> {
  await checkMoney(order, rereadOrder)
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
    return await readBefore(findOrderThread(orderId))
  } catch (problem) {
    if (isRefusal(problem) && problem.status < 500) return null
    throw problem
  }
}
