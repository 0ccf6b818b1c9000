import { on } from '../core/events'
import type { Store } from '../core/facts'
import type { OrderFacts } from '../orders/orderFacts'
import { type CustomerFacts, customerOf, type Person } from './customerFacts'

/**
 * The buyer is called as in the newest order that the seller has typed himself, or that a marketplace has told: a slip at
 * the first call doesn't stay on each later parcel. What anybody may type into a public shop names nobody anew.
 */
export function renameBuyer(store: Store, id: number | null) {
  const buyer = store.customer.get(id ?? 0)
  if (!buyer) return
  let newest: { date_created: string; client_first_name: string; client_last_name: string } | undefined
  for (const order of store.order.where('customer_id', buyer.id)) {
    const isTold = order.marketplace !== 'manual' || order.entered_by !== undefined
    const isNamed = order.client_first_name !== '' || order.client_last_name !== ''
    if (isTold && isNamed && !(newest && newest.date_created > order.date_created)) newest = order
  }
  const { client_first_name: first_name, client_last_name: last_name } = newest ?? {}
  if (first_name === undefined || last_name === undefined) return
  if (first_name !== buyer.first_name || last_name !== buyer.last_name)
    store.customer.put({ ...buyer, first_name, last_name })
}

export const buyerIsNamed = on('order.arrived', ({ store, order }) => renameBuyer(store, order.customer_id))

function forget(store: Store, buyer: CustomerFacts) {
  for (const phone of store.customerPhone.where('customer', buyer.id)) store.customerPhone.remove(phone.id)
  store.customer.remove(buyer.id)
}

/**
 * Whose an order is once its phone is corrected. A number that was only ever typed into this one is a slip: what is known
 * of its buyer goes along, else his notes are gone from the order, and a mailing reaches the stranger who has that number.
 */
export function correctedBuyer(store: Store, order: OrderFacts, person: Person, at: string): number | null {
  const buyer = customerOf(store, person, at)
  const slip = store.customer.get(order.customer_id ?? 0)
  if (!buyer || !slip || slip.id === buyer.id) return buyer?.id ?? null
  const isElsewhere = store.order.where('customer_id', slip.id).some(({ id }) => id !== order.id)
  if (isElsewhere || store.call.where('phone', slip.phone).length > 0) return buyer.id
  const notes = [buyer.notes, slip.notes].filter(Boolean).join('\n')
  store.customer.put({ ...buyer, notes, tags: [...new Set([...buyer.tags, ...slip.tags])] })
  for (const task of store.task.where('linked_id', slip.id))
    if (task.linked_type === 'customer') store.task.put({ ...task, linked_id: buyer.id })
  for (const deal of store.deal.where('customer_id', slip.id)) store.deal.put({ ...deal, customer_id: buyer.id })
  for (const thread of store.chatThread.where('customer_phone', slip.phone))
    if (thread.order === order.id || thread.id === order.chat_thread)
      store.chatThread.put({ ...thread, customer_phone: buyer.phone })
  forget(store, slip)
  return buyer.id
}

/** With the last order goes whoever was known by it alone: a slip that was deleted, or a buyer who asks to be forgotten. */
export const buyerGoes = on('order.deleted', ({ store, order }) => {
  const buyer = store.customer.get(order.customer_id ?? 0)
  if (!buyer) return
  // The deleted one may have been the slip that he was called by.
  if (store.order.where('customer_id', buyer.id).length > 0) return renameBuyer(store, buyer.id)
  // A task to call him has his number nowhere else.
  const isAwaited = store.task.where('linked_id', buyer.id).some((task) => !task.completed_at)
  if (isAwaited || buyer.notes || buyer.tags.length > 0) return
  forget(store, buyer)
})
