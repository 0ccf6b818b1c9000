import { readTask } from '../inbox_tabs/inboxData'
import type { Phone } from '../main/phoneContext'
import type { PushData } from '../native'
import { readOrderForCard } from '../orders_tab/ordersData'

/** Opens what a tapped notification points at. Where its record can't be read, its tab is all that opens. */
export async function routeNotification(data: PushData, { perm, sheets, setTab }: Phone) {
  sheets.close('menu')
  if ((data.type === 'order' || data.type === 'orders') && perm.can('orders')) {
    sheets.close('thread')
    setTab('orders')
    if (data.type === 'order' && data.order_id)
      sheets.open('order', await readOrderForCard(data.order_id, Number(data.shop_id) || undefined))
  }
  if (data.type === 'chat' && perm.can('chats')) {
    sheets.close('order')
    setTab('chats')
    if (data.thread_id) sheets.open('thread', { id: Number(data.thread_id) })
  }
  if (data.type === 'task' && perm.can('tasks')) {
    sheets.close('order', 'thread')
    setTab('tasks')
    if (data.task_id) sheets.open('task', await readTask(Number(data.task_id)))
  }
}
