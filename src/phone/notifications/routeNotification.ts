import { closeLayers } from '@/ui_kit/layers'
import type { Phone } from '../main/phoneContext'
import type { PushData } from '../native'
import { readOrderForCard } from '../orders_tab/ordersData'

/**
 * Opens what a tapped notification points at. Where its record can't be read, its tab is all that opens. Something typed
 * is asked about first, and again when the record has come: by then another form may be open.
 */
export async function routeNotification(data: PushData, { perm, sheets, setTab }: Phone) {
  if (!closeLayers()) return
  if ((data.type === 'order' || data.type === 'orders') && perm.can('orders')) {
    setTab('orders')
    if (data.type !== 'order' || !data.order_id) return
    const order = await readOrderForCard(data.order_id, Number(data.shop_id) || undefined)
    if (closeLayers()) sheets.open('order', order)
  }
  if (data.type === 'chat' && perm.can('chats')) {
    setTab('chats')
    if (data.thread_id) sheets.open('thread', { id: Number(data.thread_id) })
  }
  if (data.type === 'task' && perm.can('tasks')) {
    setTab('tasks')
    if (!data.task_id) return
    // It comes with the tab, which is not among what loads first.
    const { readTask } = await import('../inbox_tabs/inboxData')
    const task = await readTask(Number(data.task_id))
    if (closeLayers()) sheets.open('task', task)
  }
}
