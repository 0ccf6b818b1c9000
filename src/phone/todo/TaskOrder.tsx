/*
 * Offers a button that opens the order a task is linked to. The order is read first, and the whole
 * record is then handed to the sheets.
 */
import { Package } from 'lucide-react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { useIsGone } from '@/core/useIsGone'
import type { TaskRecord } from '@/crm/task'
import { GlassButton } from '../controls'
import { usePhone } from '../main/phoneContext'
import { readThreadOrder } from '../orders_tab/ordersData'

/** What is to be done is done in the order's card. The task stays below it, to be ticked off. */
export function TaskOrder({ task: { linked_type, linked_id, linked_label } }: { task: TaskRecord }) {
  const { sheets, perm } = usePhone()
  const { write, isRunning } = useWrite()
  const isGone = useIsGone()
  // This stands after the hooks because React needs them to run in the same order at every render.
  if (linked_type !== 'order' || !linked_id || !perm.can('orders')) return null
  async function show() {
    try {
      const order = await readThreadOrder({ order_id: String(linked_id) })
      // The read may end after the task was closed; the order must not pop up then.
      if (!isGone.current) sheets.open('order', order)
    } catch (problem) {
      alert(`Не вдалось відкрити замовлення: ${errorText(problem)}`)
    }
  }
  return (
    <GlassButton isBusy={isRunning('order')} onClick={() => write(show, { key: 'order' })}>
      <Package size={18} aria-hidden="true" /> Замовлення {linked_label}
    </GlassButton>
  )
}
