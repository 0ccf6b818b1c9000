import { showToast } from '@/core/events'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { ordersByReason } from './bulk/bulkRules'
import { leftToDo } from './leftToDo'
import { rereadOrder } from './orderData'

/** Whoever cancels orders in a list, on the board or on the phone sees no card that says it. */
export async function tellLeftToDo(status: string, ids: readonly number[]) {
  if (!isCanceledStatus(status)) return
  const now = (await Promise.all(ids.map((id) => rereadOrder(id).catch(() => [])))).flat()
  const canceled = now.filter((order) => isCanceledStatus(order.status))
  const left = canceled.flatMap((order) => leftToDo(order).map((error) => ({ id: order.id, error })))
  if (left.length > 0)
    showToast({ ok: false, title: 'Скасовано, але це ще не все', text: ordersByReason(left, canceled), ms: 20_000 })
}
