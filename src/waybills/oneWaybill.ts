import { isUnanswered } from '@/core/api'
import { showToast, whileBusy } from '@/core/events'
import { rereadOrder } from '@/orders/orderData'
import { byOrder } from './byOrder'

/** Orders for which a carrier is being asked right now. */
const asked = byOrder<true>()
export const isMakingWaybill = (orderId: number) => asked.get(orderId) === true
/** True while this order's waybill is being made, by whichever panel or dialog. */
export const useIsMakingWaybill = (orderId: number) => asked.use(orderId) === true

/** A gateway gives up before the carrier does: the waybill may come a little later. */
const SECOND_LOOK_MS = 4_000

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
  if (await hasWaybill(orderId, 'Замовлення вже має накладну, другу не створюємо.')) return null
  try {
    return await make()
  } catch (problem) {
    if (isUnanswered(problem) && (await wasMadeAfterAll(orderId))) return null
    throw problem
  }
}

async function wasMadeAfterAll(orderId: number): Promise<boolean> {
  const look = () => hasWaybill(orderId, 'Накладну створено, хоча відповідь загубилась.')
  try {
    if (await look()) return true
    await new Promise((resolve) => setTimeout(resolve, SECOND_LOOK_MS))
    return await look()
  } catch {
    return false // the next try looks first
  }
}

async function hasWaybill(orderId: number, text: string): Promise<boolean> {
  const { ttn } = await rereadOrder(orderId)
  if (ttn) showToast({ ok: true, title: `ТТН ${ttn}`, text, ms: 12_000 })
  return Boolean(ttn)
}
