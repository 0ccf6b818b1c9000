import { errorText } from '@/core/api'
import { showToast } from '@/core/events'
import type { OrderDesk } from '../desk'
import type { OrderRecord } from '../order'
import { savePacked, showOrderChange } from '../orderData'

/** The row shows the new mark at once; a refusal takes it back and says why. */
export async function togglePacked(desk: OrderDesk, order: OrderRecord) {
  const mark = `pack:${order.id}` as const
  if (desk.busy.has(mark)) return
  const show = (packed: boolean) =>
    showOrderChange(order, { packed, packed_at: packed ? order.packed_at || new Date().toISOString() : null })
  desk.busy.add(mark)
  show(!order.packed)
  try {
    await savePacked(order, !order.packed)
  } catch (problem) {
    show(order.packed)
    showToast({ ok: false, title: `Не вдалося змінити «Запаковано»: ${errorText(problem)}` })
  } finally {
    desk.busy.remove(mark)
  }
}
