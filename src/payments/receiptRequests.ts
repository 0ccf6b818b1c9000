import { useEffect } from 'react'
import { getToken } from '@/core/api/browserSession'
import { at } from '@/core/api/contract'
import { errorText } from '@/core/api/failures'
import { ofShop, sendJson } from '@/core/api/requests'
import { showToast, whileBusy } from '@/core/events'
import { byOrder } from '@/orders/byOrder'
import { mayKeepPrepaid, type OrderDetail } from '@/orders/order'
import { type OrderSource, paidRequests, registerQueue } from '@/orders/paidRequest'
import { MONEY_FACTS, type SeenOrder } from '@/orders/seenOrder'
import {
  afterReceipt,
  isReceipted,
  isReceiptThere,
  isSameState,
  type ReceiptBody,
  type ReceiptMode,
  type Receipts,
  receiptsOf,
} from './receipts'
import './paymentsContract'

type Work = ReceiptMode | 'external'

/** What this browser knows of an order's receipts beyond the order's own record. */
interface Known {
  /** What is being asked of the server right now. */
  work?: Work
  /** Why the last request failed. */
  problem?: string
  /** The record as it was when the answer came: as long as the order still says the same, the answer is the newer one. */
  before?: OrderDetail
  after?: Receipts
  /** Whose order it is: the phone signs out without a reload, and the next account has orders of the same numbers. */
  session?: string | null
  /** The tax service has the receipt, Rozetka does not. */
  unattached?: string
}
const known = byOrder<Known>()
const remember = (orderId: number, change: Known) => known.set(orderId, { ...known.get(orderId), ...change })

type Recorded = Pick<OrderDetail, 'id' | 'fiscal' | 'fiscal_prepay'> & Partial<Pick<OrderDetail, 'date_modified'>>

/** Sent anew after its receipt was taken back, an order says again what it said before it had one. */
const isNewer = (order: Recorded, before: Recorded) =>
  Date.parse(order.date_modified ?? '') > Date.parse(before.date_modified ?? '')

export function useReceipts(order: Recorded) {
  const { work, problem, before, after, session, unattached } = known.use(order.id) ?? {}
  const recorded = receiptsOf(order)
  const isOwn = before !== undefined && session === getToken()
  const isAhead = isOwn && !isNewer(order, before) && isSameState(recorded, receiptsOf(before))
  useEffect(() => {
    if (before && !isAhead) remember(order.id, { before: undefined, after: undefined })
  }, [before, isAhead, order.id])
  const receipts = (isAhead && after) || recorded
  return { receipts, work, problem, unattached: receipts.sale ? unattached : undefined }
}

export const unattachedText = (reason: string) => `Чек у ДПС видано, але прив'язка до Розетки не вдалась: ${reason}`

const shown = new Set<number>()
/** For the block that shows what became of a request; without it the user gets a notice. */
export function useShowsOutcome(orderId: number) {
  useEffect(() => {
    shown.add(orderId)
    return () => {
      shown.delete(orderId)
      showProblem(orderId, undefined)
    }
  }, [orderId])
}
export function showProblem(orderId: number, problem: string | undefined) {
  if (known.get(orderId)?.problem !== problem) remember(orderId, { problem })
}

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
/** The same for a button, which cannot fail: true when its question is answered. `orderNo` is told to who has left. */
export async function onceByHand(
  orderId: number,
  orderNo: string,
  work: Work,
  run: () => Promise<void>,
): Promise<boolean> {
  showProblem(orderId, undefined)
  try {
    return await once(orderId, work, run)
  } catch (problem) {
    const text = errorText(problem)
    if (shown.has(orderId)) showProblem(orderId, text)
    else showToast({ ok: false, title: `Чек замовлення ${orderNo}`, text, ms: 12_000 })
    return problem instanceof ReceiptsChanged
  }
}

// The register -------------------------------------------------------------------------------------------------------

const ADDRESSES = {
  issue: '/api/orders/:id/fiscal-receipt',
  reissue: '/api/orders/:id/fiscal-receipt/reissue',
  return: '/api/orders/:id/fiscal-receipt/return',
  prepay: '/api/orders/:id/fiscal-prepayment',
} as const satisfies Record<ReceiptMode, string>
const askRegister = paidRequests('kx_receipts_asked', registerQueue)

interface Asked {
  mode: ReceiptMode
  body: ReceiptBody
  /** In place of the shop that is chosen in the workspace. */
  shopId?: number
  /** Whether an order with these receipts is to be left alone. */
  isTaken: (now: Receipts) => boolean
  onWait: () => void
}
/** The only way to a register: every receipt is real money with the tax service. False: the order was left alone. */
async function ask({ reread }: OrderSource, seen: SeenOrder, asking: Asked): Promise<boolean> {
  const { mode, body, shopId, isTaken, onWait } = asking
  const orderId = seen.id
  let isAsked = false
  await askRegister({
    seen,
    facts: MONEY_FACTS,
    reread,
    isDone(order, asked) {
      const now = receiptsOf(order)
      return asked ? isReceiptThere(mode, receiptsOf(asked), now) : isTaken(now)
    },
    onWait,
    async send(order) {
      isAsked = true
      const session = getToken()
      const answer = await sendJson('POST', at(ADDRESSES[mode], { id: orderId }), body, { headers: ofShop(shopId) })
      const unattached = answer.rozetka_attached === false ? answer.rozetka_error || 'невідома помилка' : undefined
      const after = afterReceipt(receiptsOf(order), mode, answer, mayKeepPrepaid(order))
      remember(orderId, { before: order, after, session, unattached })
    },
  })
  return isAsked
}

class ReceiptsChanged extends Error {
  override message = 'Чек цього замовлення щойно змінився, нового не видано. Перевірте, що показано тепер.'
}
const DONE: Record<ReceiptMode, string> = {
  issue: 'Чек видано',
  reissue: 'Чек перевиписано',
  return: 'Чек повернення видано',
  prepay: 'Чек передоплати видано',
}
const tellWait = () =>
  showToast({
    ok: true,
    title: 'Перевіряємо попередній запит',
    text: 'Каса могла його прийняти. Новий чек видамо, щойно це стане відомо, найпізніше за хвилину.',
    ms: 12_000,
  })

interface NumberedOrders extends OrderSource {
  /** An order's number as this face's lists show it. */
  noOf: (order: SeenOrder) => string
}
/** `seen` and `decidedBy` are the order and its receipts as they were when the user chose what to ask for. */
export const requestReceipt = (
  source: NumberedOrders,
  seen: SeenOrder,
  mode: ReceiptMode,
  body: ReceiptBody,
  decidedBy: Receipts,
) => {
  const orderId = seen.id
  const orderNo = source.noOf(seen)
  return onceByHand(orderId, orderNo, mode, async () => {
    const isTaken = (now: Receipts) => !isSameState(now, decidedBy)
    // Also after a failure: of a receipt issued anew, the old one may have been taken back.
    const asking = ask(source, seen, { mode, body, isTaken, onWait: tellWait }).finally(() => void source.refresh())
    if (!(await asking)) {
      remember(orderId, { before: undefined, after: undefined })
      throw new ReceiptsChanged()
    }
    if (shown.has(orderId)) return
    const unattached = known.get(orderId)?.unattached
    const text = `Замовлення ${orderNo}${unattached ? `. ${unattachedText(unattached)}` : ''}`
    showToast({ ok: !unattached, title: DONE[mode], text })
  })
}

const tellBusy = () => {
  throw new Error('Чек цього замовлення саме видається')
}
/**
 * The sale's receipt without a question, by default by the order's own payment method: an order that has, or had, its
 * receipt is left alone. Answers with what the register has said of it.
 */
export async function issueSaleReceipt(
  source: OrderSource,
  orderId: number,
  { body = {}, shopId }: Partial<Pick<Asked, 'body' | 'shopId'>> = {},
) {
  const isAsked = await once(orderId, 'issue', async () => {
    await ask(source, { id: orderId }, { mode: 'issue', body, shopId, isTaken: isReceipted, onWait: tellBusy })
  })
  if (!isAsked) tellBusy()
  return known.get(orderId)?.after?.sale
}
/** Why Rozetka did not take the receipt that was issued last. */
export const unattachedReason = (orderId: number) => known.get(orderId)?.unattached
