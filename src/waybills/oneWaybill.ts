import { useSyncExternalStore } from 'react'
import { isUnanswered } from '@/core/api'
import { showToast, whileBusy } from '@/core/events'
import type { OrderDetail } from '@/orders/order'
import { isThereAfterAll, rereadOrder } from '@/orders/orderData'

/** Orders for which a carrier is being asked right now. Kept here, because panels and dialogs come and go meanwhile. */
const asked = new Set<number>()
const listeners = new Set<() => void>()
const listen = (changed: () => void) => {
  listeners.add(changed)
  return () => listeners.delete(changed)
}
function mark(orderId: number, isAsked: boolean) {
  if (isAsked) asked.add(orderId)
  else asked.delete(orderId)
  for (const changed of listeners) changed()
}

export const isMakingWaybill = (orderId: number) => asked.has(orderId)
/** True while this order's waybill is being made, by whichever panel or dialog. */
export const useIsMakingWaybill = (orderId: number) => useSyncExternalStore(listen, () => isMakingWaybill(orderId))

/**
 * The only way to ask a carrier for a waybill: an order never gets two, whoever presses how often. The order is read
 * again first, and once more when no answer came. Null: it has its waybill already, and the user has been told.
 */
export async function makeWaybill<T>(orderId: number, make: () => Promise<T>): Promise<T | null> {
  if (isMakingWaybill(orderId)) throw new Error('ТТН цього замовлення вже створюється. Зачекайте, будь ласка.')
  mark(orderId, true)
  try {
    return await whileBusy(makeOnce(orderId, make))
  } finally {
    mark(orderId, false)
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
