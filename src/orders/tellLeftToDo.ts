import { showToast } from '@/core/events'
import { orderNoLabel } from '@/core/format'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { ordersByReason } from './bulk/bulkRules'
import { leftToDo } from './leftToDo'
import { rereadOrder } from './orderData'

/** Orders whose open cards say it. */
const shown = new Set<number>()
export function showLeftToDo(orderId: number) {
  shown.add(orderId)
  return () => void shown.delete(orderId)
}

/** Whoever cancels orders in a list, on the board or on the phone sees no card that says it. */
export async function tellLeftToDo(status: string, ids: readonly number[]) {
  if (!isCanceledStatus(status)) return
  const now = (await Promise.all(ids.map((id) => rereadOrder(id).catch(() => [])))).flat()
  const canceled = now.filter((order) => isCanceledStatus(order.status) && !shown.has(order.id))
  const left = canceled.flatMap((order) => leftToDo(order).map((error) => ({ id: order.id, error })))
  if (left.length === 0) return
  const [only, other] = canceled
  const isOne = only && !other
  showToast({
    ok: false,
    title: `Скасовано${isOne ? ` ${orderNoLabel(only)}` : ''}, але це ще не все`,
    text: isOne ? left.map(({ error }) => error).join('\n') : ordersByReason(left, canceled),
    ms: 20_000,
  })
}
