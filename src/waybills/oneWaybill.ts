import { isUnanswered } from '@/core/api'
import { showToast, whileBusy } from '@/core/events'
import { byOrder } from '@/orders/byOrder'
import type { OrderDetail } from '@/orders/order'
import { isThereAfterAll, rereadOrder } from '@/orders/orderData'
import { keptByOrder } from './keptByOrder'
import { isUnclear, refreshWaybills } from './waybillData'

/** Orders for which a carrier is being asked right now. */
const asked = byOrder<true>()
export const isMakingWaybill = (orderId: number) => asked.get(orderId) === true
/** True while this order's waybill is being made, by whichever panel or dialog. */
export const useIsMakingWaybill = (orderId: number) => asked.use(orderId) === true

/**
 * The only way to ask a carrier for a waybill: an order never gets two, whoever presses how often. The order is read
 * again first, and once more when no answer came. Null: it has its waybill already, and the user has been told.
 */
export async function makeWaybill<T>(orderId: number, make: () => Promise<T>): Promise<T | null> {
  if (isMakingWaybill(orderId)) throw new Error('ТТН цього замовлення вже створюється. Зачекайте, будь ласка.')
  asked.set(orderId, true)
  try {
    return await whileBusy(makeOnce(orderId, make))
  } finally {
    asked.set(orderId, undefined)
  }
}

async function makeOnce<T>(orderId: number, make: () => Promise<T>): Promise<T | null> {
  if (await hasWaybill(orderId)) return null
  unsettled.set(orderId, { since: Date.now() })
  try {
    const made = await make()
    unsettled.drop(orderId)
    return made
  } catch (problem) {
    if (!isUnanswered(problem) && !isUnclear(problem)) unsettled.drop(orderId)
    else {
      unsettled.set(orderId, { since: Date.now() })
      const isMade = (order: OrderDetail) => tellWaybill(order, 'Накладну створено, хоча відповідь загубилась.')
      if (await isThereAfterAll(orderId, isMade)) return null
    }
    throw problem
  }
}

function tellWaybill({ id, ttn }: OrderDetail, text: string): boolean {
  if (!ttn) return false
  unsettled.drop(id)
  void refreshWaybills()
  showToast({ ok: true, title: `ТТН ${ttn}`, text, ms: 12_000 })
  return true
}

// Requests that nobody has seen answered: the carrier may still be at work on them, also after a reload --------------

/** What a carrier was asked longer ago has come to nothing. */
const LONGEST_WORK_MS = 60_000
const LOOK_MS = 3_000
const unsettled = keptByOrder('kx_waybills_asked', LONGEST_WORK_MS)

/** Answers no only once an earlier request can bring no waybill any more. */
async function hasWaybill(orderId: number): Promise<boolean> {
  let isWaiting = false
  while (!tellWaybill(await rereadOrder(orderId), 'Замовлення вже має накладну, другу не створюємо.')) {
    if (!unsettled.get(orderId)) return false
    if (!isWaiting)
      showToast({
        ok: true,
        title: 'Перевіряємо попередній запит',
        text: 'Перевізник міг його прийняти. Нову ТТН створимо, щойно це стане відомо, найпізніше за хвилину.',
        ms: 12_000,
      })
    isWaiting = true
    await new Promise((resolve) => setTimeout(resolve, LOOK_MS))
  }
  return true
}
