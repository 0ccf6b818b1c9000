import { refreshKeys, setRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { OrderDetail } from '@/orders/order'
import { orderAddress, refreshOrderList, rereadOrder } from '@/orders/orderData'
import { issueSaleReceipt, onceByHand, requestReceipt } from './receiptRequests'
import { runReceiptsOf } from './receiptRun'
import type { ReceiptBody, ReceiptMode, Receipts } from './receipts'

export const askForReceipt = (seen: OrderDetail, mode: ReceiptMode, body: ReceiptBody, decidedBy: Receipts) =>
  requestReceipt({ reread: rereadOrder, refresh: refreshOrderList }, seen, mode, body, decidedBy)

export const runReceipts = (listUrl: string) =>
  runReceiptsOf({ reread: rereadOrder, refresh: () => refreshKeys('/api/orders') }, listUrl)

/** The receipt of a sale at the counter; answers with its address, where the register gives one. */
export async function issueCounterReceipt(
  orderId: number,
  { cashless, shopId }: { cashless: boolean; shopId?: number },
) {
  const source = { reread: rereadOrder, refresh: refreshOrderList }
  const sale = await issueSaleReceipt(source, orderId, { body: { cashless }, shopId })
  // Without an answer of its own, the order itself has told of the receipt.
  return (sale ?? (await rereadOrder(orderId)).fiscal)?.tax_url ?? undefined
}

/** Marks a receipt that was issued elsewhere, or takes the mark off; the tax service hears nothing of it. */
export const saveExternalMark = ({ id, marketplace }: OrderDetail, isExternal: boolean) =>
  onceByHand(id, 'external', async () => {
    const body = isExternal ? { marketplace } : { marketplace, unset: true }
    await sendJson('POST', `${orderAddress(id)}/fiscal-external`, body)
    await setRead<OrderDetail>(
      orderAddress(id),
      (order) => order && { ...order, fiscal: { ...order.fiscal, external: isExternal } },
    )
    void refreshKeys('/api/orders')
  })
