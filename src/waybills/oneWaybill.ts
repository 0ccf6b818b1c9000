import { isRefusal, isUnanswered } from '@/core/api/failures'
import { showToast, whileBusy } from '@/core/events'
import { dropKept } from '@/core/kept'
import { ChangedMeanwhile } from '@/core/seen'
import { offerToAccept } from '@/orders/acceptAtProm'
import { byOrder } from '@/orders/byOrder'
import type { OrderDetail } from '@/orders/order'
import { rereadOrder } from '@/orders/orderData'
import { carrierQueue, paidRequests } from '@/orders/paidRequest'
import { askAboutDoubts, isMeant, type MeantOrder, readDoubts } from '@/orders/readDoubts'
import { PARCEL_FACTS, type SeenOrder } from '@/orders/seenOrder'
import { readCollectedSum } from './cashOnDelivery'
import { refreshWaybills } from './waybillData'

/** Orders for which a carrier is being asked right now. */
const asked = byOrder<true>()
export const isMakingWaybill = (orderId: number) => asked.get(orderId) === true
/** True while this order's waybill is being made, by whichever panel or dialog. */
export const useIsMakingWaybill = (orderId: number) => asked.use(orderId) === true

/** Where an order's half-filled carrier form waits. Once the order has its waybill, nobody could open it again. */
export const formKey = (orderId: number) => `waybill-form:${orderId}`
export const dropForm = (orderId: number) => dropKept(formKey(orderId))

const askCarrier = paidRequests('kx_waybills_asked', carrierQueue)

/** Who asks for many waybills hears of them instead of the user, and tells him once. */
export interface WaybillHearer {
  /** The order has its waybill already. Without a lost answer, it had it before. */
  had: (ttn: string, isAnswerLost: boolean) => void
  /** It was made now; the order is as it was before. */
  made: (order: OrderDetail) => void
}

interface Asked {
  hearer?: WaybillHearer
  /** What was typed. Without a form the parcel goes to whom the order names, and collects what he owes. */
  form?: { phone?: string; collected: string }
}

/** Who was to pay by card may pay when he gets his parcel: nothing speaks against that one. */
const asTyped = (order: OrderDetail, { phone, collected }: NonNullable<Asked['form']>): OrderDetail => ({
  ...order,
  recipient_phone: phone ?? order.recipient_phone,
  payment_kind: readCollectedSum(collected) ? 'cod' : order.payment_kind,
})

/** Nobody has read yet what speaks against the parcel of this order. */
class Doubted extends Error {
  readonly order: OrderDetail
  constructor(order: OrderDetail) {
    super('Спершу перевірте замовлення.')
    this.order = order
  }
}

/**
 * The only way to ask a carrier for a waybill: an order never gets two, whoever presses how often, none by what is no longer
 * true (`ChangedMeanwhile`), and none whose doubts nobody has read (`Declined` is his no). `seen` is the order as the user sees
 * it. Null: it has its waybill already, and the user has been told.
 */
export async function makeOneWaybill<T>(
  seen: SeenOrder,
  make: (order: MeantOrder) => Promise<T>,
  { hearer = USER, form }: Asked = {},
): Promise<T | null> {
  const orderId = seen.id
  if (isMakingWaybill(orderId)) throw new Error('ТТН цього замовлення вже створюється. Зачекайте, будь ласка.')
  let known = readDoubts(orderId)
  function isDone(now: OrderDetail, before?: OrderDetail) {
    if (!now.ttn) return false
    refreshWaybills()
    hearer.had(now.ttn, before !== undefined)
    if (before) hearer.made(before)
    return true
  }
  async function send(order: OrderDetail) {
    const sent = form ? asTyped(order, form) : order
    if (!isMeant(sent, known)) throw new Doubted(sent)
    try {
      const answer = await make(sent)
      hearer.made(order)
      return answer
    } catch (problem) {
      // A colleague was faster: what the order has now is what was asked for.
      const isRefused = isRefusal(problem) && !isUnanswered(problem)
      const now = isRefused && (await rereadOrder(orderId).catch(() => null))
      if (now && isDone(now)) return null
      throw problem
    }
  }
  const request = { seen, facts: PARCEL_FACTS, reread: rereadOrder, isDone, onWait: tellWait, send }
  async function ask(): Promise<T | null> {
    try {
      return await whileBusy(askCarrier(request))
    } catch (problem) {
      if (!(problem instanceof Doubted)) throw problem
      known = await askAboutDoubts(problem.order, known)
      return ask()
    }
  }
  asked.set(orderId, true)
  try {
    return await ask()
  } catch (problem) {
    if (problem instanceof ChangedMeanwhile) refreshWaybills()
    throw problem
  } finally {
    asked.set(orderId, undefined)
  }
}

const USER: WaybillHearer = {
  had(ttn, isAnswerLost) {
    const text = isAnswerLost
      ? 'Накладну створено, хоча відповідь загубилась.'
      : 'Замовлення вже має накладну, другу не створюємо.'
    showToast({ ok: true, title: `ТТН ${ttn}`, text, ms: 12_000 })
  },
  made: (order) => void offerToAccept([order]),
}
const tellWait = () =>
  showToast({
    ok: true,
    title: 'Перевіряємо попередній запит',
    text: 'Перевізник міг його прийняти. Нову ТТН створимо, щойно це стане відомо, найпізніше за хвилину.',
    ms: 12_000,
  })
