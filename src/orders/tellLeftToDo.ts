import { showToast } from '@/core/events'
import { orderNoLabel } from '@/core/format'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { ordersByReason } from './bulk/bulkRules'
import { leftToDo } from './leftToDo'
import { isForMissingGoods, type OrderDetail, type StatusChange } from './order'
import { rereadOrder } from './orderData'

/** Orders whose open cards say it. */
const shown = new Set<number>()
export function showLeftToDo(orderId: number) {
  shown.add(orderId)
  return () => void shown.delete(orderId)
}

/** Whoever cancels orders in a list, on the board or on the phone sees no card that says it. */
function tellLeftToDo(canceled: readonly OrderDetail[]) {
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

/** What follows for the seller once these orders are cancelled. */
export async function tellAfter(
  write: Promise<unknown>,
  change: Pick<StatusChange, 'status' | 'reason'>,
  ids: readonly number[],
) {
  if (!isCanceledStatus(change.status)) return
  try {
    await write
    const now = (await Promise.all(ids.map((id) => rereadOrder(id).catch(() => [])))).flat()
    const canceled = now.filter(({ status }) => isCanceledStatus(status))
    tellLeftToDo(canceled.filter(({ id }) => !shown.has(id)))
    if (isForMissingGoods(change)) (await import('./tellBackOnSale')).tellBackOnSale(canceled)
  } catch {
    // Whoever has begun the write is told why it failed.
  }
}
