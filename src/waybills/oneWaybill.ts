import { isRefusal } from '@/core/api/failures'
import { showToast, whileBusy } from '@/core/events'
import { dropKept } from '@/core/kept'
import { ChangedMeanwhile, readBefore } from '@/core/seen'
import { offerToAccept } from '@/orders/acceptAtProm'
import { byOrder } from '@/orders/byOrder'
import { isParcelMeant } from '@/orders/isParcelMeant'
import type { OrderDetail } from '@/orders/order'
import { rereadOrder } from '@/orders/orderData'
import { carrierQueue, paidRequests } from '@/orders/paidRequest'
import { PARCEL_FACTS, type SeenOrder } from '@/orders/seenOrder'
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
  made: (order: OrderDetail) => void
}

/**
 * The only way to ask a carrier for a waybill: an order never gets two, whoever presses how often, none by what is no longer
 * true (`ChangedMeanwhile`), and none whose doubts nobody has read. `seen` is the order as the user sees it. Null: it has its
 * waybill already, and the user has been told.
 */
export async function makeOneWaybill<T>(
  seen: SeenOrder,
  make: () => Promise<T>,
  hearer: WaybillHearer = USER,
): Promise<T | null> {
  const orderId = seen.id
  if (isMakingWaybill(orderId)) throw new Error('ТТН цього замовлення вже створюється. Зачекайте, будь ласка.')
  function isDone(now: OrderDetail, before?: OrderDetail) {
    if (!now.ttn) return false
    refreshWaybills()
    hearer.had(now.ttn, before !== undefined)
    return true
  }
  /** A colleague was faster: what the order has now is what was asked for. */
  const send = () =>
    make().catch(async (problem) => {
      const now = isRefusal(problem) && (await rereadOrder(orderId).catch(() => null))
      if (now && isDone(now)) return null
      throw problem
    })
  asked.set(orderId, true)
  try {
    const order = await readBefore(rereadOrder(orderId))
    if (!order.ttn && !(await isParcelMeant(order))) throw new Error('ТТН не виписано.')
    const made = await whileBusy(
      askCarrier({ seen, facts: PARCEL_FACTS, reread: rereadOrder, isDone, onWait: tellWait, send }),
    )
    if (made) hearer.made(order)
    return made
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
