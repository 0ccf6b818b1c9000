import { closeLayers } from '@/ui_kit/layers'
import type { Phone } from '../main/phoneContext'
import type { PushData } from '../native'
import { readOrderForCard } from '../orders_tab/ordersData'

let lastTapped: PushData | undefined

/**
 * Opens what a tapped notification points at. Where its record can't be read, its tab is all that opens. Something typed
 * is asked about first.
 */
export async function routeNotification(data: PushData, { perm, sheets, setTab }: Phone) {
  if (!closeLayers()) return
  lastTapped = data
  if ((data.type === 'order' || data.type === 'orders') && perm.can('orders')) {
    setTab('orders')
    if (data.type !== 'order' || !data.order_id) return
    const order = await readOrderForCard(data.order_id, Number(data.shop_id) || undefined)
    if (lastTapped === data) sheets.openAlone('order', order)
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
    if (lastTapped === data) sheets.openAlone('task', task)
  }
}
