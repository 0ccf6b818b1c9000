import { useEffect } from 'react'
import { ApiError, isUnanswered, refreshKeys, sendJson } from '@/core/api'
import { whileBusy } from '@/core/events'
import { byOrder } from '@/orders/byOrder'
import type { OrderDetail } from '@/orders/order'
import { isThereAfterAll, orderAddress, refreshOrderList, rereadOrder } from '@/orders/orderData'
import {
  afterReceipt,
  isReceiptThere,
  isSameState,
  type ReceiptAnswer,
  type ReceiptBody,
  type ReceiptMode,
  type Receipts,
  receiptsOf,
} from './receipts/receipts'

type Work = ReceiptMode | 'external'

/** What this browser knows of an order's receipts beyond the order's own record. */
interface Known {
  /** What is being asked of the server right now. */
  work?: Work
  /** The record as it was when the answer came: as long as the order still says the same, the answer is the newer one. */
  before?: Receipts
  after?: Receipts
  /** The tax service has the receipt, Rozetka does not. */
  unattached?: string
}
const known = byOrder<Known>()
const remember = (orderId: number, change: Known) => known.set(orderId, { ...known.get(orderId), ...change })

export function useReceipts(order: OrderDetail) {
  const { work, before, after, unattached } = known.use(order.id) ?? {}
  const recorded = receiptsOf(order)
  const isAhead = before !== undefined && isSameState(recorded, before)
  useEffect(() => {
    if (before && !isAhead) remember(order.id, { before: undefined, after: undefined })
  }, [before, isAhead, order.id])
  const receipts = (isAhead && after) || recorded
  return { receipts, work, unattached: receipts.sale ? unattached : undefined }
}

const PATHS: Record<ReceiptMode, string> = {
  issue: 'fiscal-receipt',
  reissue: 'fiscal-receipt/reissue',
  return: 'fiscal-receipt/return',
  prepay: 'fiscal-prepayment',
}

/** The order has other receipts than those that the user decided by. */
export class ReceiptsChanged extends Error {
  override message = 'Чек цього замовлення щойно змінився, нового не видано. Перевірте, що показано тепер.'
}

/**
 * The only way to ask the register for a receipt. Every receipt is real money with the tax service, so an order is
 * asked for once at a time, and is read again first: whoever was faster, or whichever answer was lost. `decidedBy` are
 * the receipts as they were when the user chose what to ask for.
 */
export const askForReceipt = (orderId: number, mode: ReceiptMode, body: ReceiptBody, decidedBy: Receipts) =>
  once(orderId, mode, async () => {
    const now = receiptsOf(await rereadOrder(orderId))
    if (!isSameState(now, decidedBy)) {
      remember(orderId, { before: undefined, after: undefined })
      throw new ReceiptsChanged()
    }
    await ask(orderId, mode, body, now)
    void refreshOrderList()
  })

/** The sale's receipt by the order's own payment method, for one of many: one that has, or had, its receipt is left alone. */
export async function issueSaleReceipt(orderId: number) {
  const isAsked = await once(orderId, 'issue', async () => {
    const now = receiptsOf(await rereadOrder(orderId))
    if (!now.sale && !now.returned && !now.isExternal) await ask(orderId, 'issue', {}, now)
  })
  if (!isAsked) throw new Error('Чек цього замовлення саме видається')
}

async function ask(orderId: number, mode: ReceiptMode, body: ReceiptBody, now: Receipts) {
  try {
    const answer = (await sendJson<ReceiptAnswer | null>('POST', `${orderAddress(orderId)}/${PATHS[mode]}`, body)) ?? {}
    const unattached = answer.rozetka_attached === false ? answer.rozetka_error || 'невідома помилка' : undefined
    remember(orderId, { before: now, after: afterReceipt(now, mode, answer), unattached })
  } catch (problem) {
    const isIssued = (order: OrderDetail) => isReceiptThere(mode, now, receiptsOf(order))
    // An answer cut short, or one that nobody can read, says as little as none.
    const isRefused = problem instanceof ApiError && problem.status >= 400 && !isUnanswered(problem)
    if (isRefused || !(await isThereAfterAll(orderId, isIssued))) throw problem
  }
}

/** Marks a receipt that was issued elsewhere, or takes the mark off; the tax service hears nothing of it. */
export const saveExternalMark = (order: OrderDetail, isExternal: boolean, receipts: Receipts) =>
  once(order.id, 'external', async () => {
    const { id, marketplace } = order
    const body = isExternal ? { marketplace } : { marketplace, unset: true }
    await sendJson('POST', `${orderAddress(id)}/fiscal-external`, body)
    remember(id, { before: receiptsOf(order), after: { ...receipts, isExternal } })
    void refreshKeys('/api/orders')
  })

/** False when this order is being asked for already. */
async function once(orderId: number, work: Work, run: () => Promise<void>): Promise<boolean> {
  if (known.get(orderId)?.work) return false
  remember(orderId, { work })
  try {
    await whileBusy(run())
    return true
  } finally {
    remember(orderId, { work: undefined })
  }
}
