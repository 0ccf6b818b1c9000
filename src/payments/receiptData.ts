import { at } from '@/core/api/contract'
import { isRefusal, isUnanswered, isUnclear } from '@/core/api/failures'
import { refreshKeys } from '@/core/api/reads'
import { ofShop, readOnce, sendJson } from '@/core/api/requests'
import { orderNoLabel } from '@/core/format'
import type { OrderDetail } from '@/orders/order'
import { rereadOrder } from '@/orders/orderData'
import { orderAddress, refreshOrderList } from '@/orders/orderListData'
import type { OrdersAddress } from '@/orders/ordersContract'
import { writeOrder } from '@/orders/orderWrites'
import { issueSaleReceipt, onceByHand, requestReceipt } from './receiptRequests'
import { runReceiptsOf } from './receiptRun'
import type { ReceiptBody, ReceiptMode, Receipts } from './receipts'
import { untilLongestLook } from './useMadeOnce'

/** Reads the order's card anew as well: what a receipt calls prepaid, the next parcel must not collect. */
const WORKSPACE_ORDERS = { reread: rereadOrder, refresh: () => refreshKeys('/api/orders'), noOf: orderNoLabel }

export const askForReceipt = (seen: OrderDetail, mode: ReceiptMode, body: ReceiptBody, decidedBy: Receipts) =>
  requestReceipt(WORKSPACE_ORDERS, seen, mode, body, decidedBy)

export const runReceipts = (listUrl: OrdersAddress) => runReceiptsOf(WORKSPACE_ORDERS, listUrl)

const askedAtCounter = new Set<number>()

/**
 * The receipt of a sale at the counter; answers with its address, where the register gives one. The counter's shop need
 * not be the workspace's.
 */
export async function issueCounterReceipt(
  orderId: number,
  { cashless, shopId }: { cashless: boolean; shopId?: number },
) {
  const read = () => readOnce(orderAddress(orderId), { headers: ofShop(shopId), signal: untilLongestLook() })
  // The first receipt of a sale just made waits for no read that is refused or hangs: there is none to be doubled.
  let mayBeUnread = !askedAtCounter.has(orderId)
  askedAtCounter.add(orderId)
  let readProblem: unknown
  async function reread(): Promise<OrderDetail> {
    try {
      return await read()
    } catch (problem) {
      readProblem = problem
      if (!mayBeUnread) throw problem
      return { id: orderId, fiscal: null, fiscal_prepay: null } as OrderDetail
    } finally {
      mayBeUnread = false
    }
  }
  const source = { reread, refresh: refreshOrderList }
  const sale = await issueSaleReceipt(source, orderId, { body: { cashless }, shopId }).catch((problem) => {
    // What the register itself has refused does not exist: the next attempt is a first one again.
    const isRefused = isRefusal(problem) && !isUnanswered(problem) && !isUnclear(problem)
    if (isRefused && problem !== readProblem) askedAtCounter.delete(orderId)
    throw problem
  })
  // Without an answer of its own, the order itself has told of the receipt.
  return (sale ?? (await read()).fiscal)?.tax_url ?? undefined
}

/** Marks a receipt that was issued elsewhere, or takes the mark off; the tax service hears nothing of it. */
export const saveExternalMark = (order: OrderDetail, isExternal: boolean) => {
  const { id, marketplace } = order
  const body = isExternal ? { marketplace } : { marketplace, unset: true }
  const send = () => sendJson('POST', at('/api/orders/:id/fiscal-external', { id }), body)
  return onceByHand(id, orderNoLabel(order), 'external', async () => {
    await writeOrder(id, send, ({ fiscal }) => Boolean(fiscal?.external) === isExternal)
  })
}
