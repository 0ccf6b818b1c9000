import { isUnanswered } from '@/core/api'
import { showToast, whileBusy } from '@/core/events'
import { byOrder } from '@/orders/byOrder'
import type { OrderDetail } from '@/orders/order'
import { isThereAfterAll, rereadOrder } from '@/orders/orderData'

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
  if (tellWaybill(await rereadOrder(orderId), 'Замовлення вже має накладну, другу не створюємо.')) return null
  try {
    return await make()
  } catch (problem) {
    const isMade = (order: OrderDetail) => tellWaybill(order, 'Накладну створено, хоча відповідь загубилась.')
    if (isUnanswered(problem) && (await isThereAfterAll(orderId, isMade))) return null
    throw problem
  }
}

function tellWaybill({ ttn }: OrderDetail, text: string): boolean {
  if (ttn) showToast({ ok: true, title: `ТТН ${ttn}`, text, ms: 12_000 })
  return Boolean(ttn)
}
