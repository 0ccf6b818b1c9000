/*
 * Saves the opposite of an order's packed mark; while one save runs, another press for the same
 * order does nothing, and a failure ends in a toast, not a throw.
 */
import { errorText } from '@/core/api'
import { showToast } from '@/core/events'
import type { OrderDesk } from '../desk'
import type { OrderRecord } from '../order'
import { savePacked } from '../orderData'

export async function togglePacked(desk: OrderDesk, order: OrderRecord) {
  const mark = `pack:${order.id}` as const
  if (desk.busy.has(mark)) return
  desk.busy.add(mark)
  try {
    await savePacked(order, !order.packed)
  } catch (problem) {
    showToast({ ok: false, title: `Не вдалося змінити «Запаковано»: ${errorText(problem)}` })
  } finally {
    // Also after a failure, else this order could not be toggled again.
    desk.busy.remove(mark)
  }
}
