import { fullName, normalizePhoneUa } from '@/core/format'
import { isWithin } from '@/core/personName'
import { kyivDay } from '../core/days'
import { on } from '../core/events'
import type { Store } from '../core/facts'
import type { OrderFacts } from '../orders/orderFacts'
import { type CustomerFacts, customerByPhone, customerOf, type Person } from './customerFacts'

/** Some type both into one field. */
const hasBothNames = ({ client_first_name: first, client_last_name: last }: OrderFacts) =>
  fullName(first, last).includes(' ')

/**
 * The buyer is called as in the newest order that the seller has typed himself, or that a marketplace has told: a slip at
 * the first call doesn't stay on each later parcel. What anybody may type into a public shop names nobody anew.
 */
export function renameBuyer(store: Store, id: number | null) {
  const buyer = store.customer.get(id ?? 0)
  if (!buyer) return
  const orders = store.order.where('customer_id', buyer.id)
  const isKnownByBoth = orders.some(hasBothNames)
  let newest: { date_created: string; client_first_name: string; client_last_name: string } | undefined
  for (const order of orders) {
    const isTold = order.marketplace !== 'manual' || order.entered_by !== undefined
    const { client_first_name: first, client_last_name: last } = order
    // A first name alone takes no surname away, nor does a pet name.
    const isHalf =
      !hasBothNames(order) && (isKnownByBoth || isWithin(first || last, fullName(buyer.first_name, buyer.last_name)))
    const isNamed = (first !== '' || last !== '') && !isHalf
    if (isTold && isNamed && !(newest && newest.date_created > order.date_created)) newest = order
  }
  const { client_first_name: first_name, client_last_name: last_name } = newest ?? {}
  if (first_name === undefined || last_name === undefined) return
  if (first_name !== buyer.first_name || last_name !== buyer.last_name)
    store.customer.put({ ...buyer, first_name, last_name })
}

export const buyerIsNamed = on('order.arrived', ({ store, order }) => renameBuyer(store, order.customer_id))

/** Whether the seller keeps more of him than his orders. A task to call him, or a deal, has his number nowhere else. */
const isKept = (store: Store, { id, notes, tags }: CustomerFacts) =>
  notes !== '' ||
  tags.length > 0 ||
  store.task.where('linked_id', id).some((task) => !task.completed_at) ||
  store.deal.where('customer_id', id).some((deal) => !deal.closed_at)

/** Whoever was known by one order alone goes with it. */
function forget(store: Store, buyer: CustomerFacts) {
  if (isKept(store, buyer)) return
  for (const phone of store.customerPhone.where('customer', buyer.id)) store.customerPhone.remove(phone.id)
  store.customer.remove(buyer.id)
}

/** He has lost his last order, and since then his notes and tags. */
export const isLeft = (store: Store, buyer: CustomerFacts) =>
  store.order.where('customer_id', buyer.id).length === 0 && !isKept(store, buyer)

/** Not on the same day: his card may still be open, and its emptied note be typed anew. */
export function forgetLeft(store: Store, now: Date) {
  for (const buyer of store.customer.all())
    if (isLeft(store, buyer) && kyivDay(store.customer.writtenAt(buyer.id)) < kyivDay(now)) forget(store, buyer)
}

/**
 * Whose an order is once its phone is corrected. A number that was only ever typed into this one is a slip: its buyer gets
 * the right one and stays who he is. Else his notes would be gone from the order, and mailings reach a stranger.
 */
export function correctedBuyer(store: Store, order: OrderFacts, person: Person, at: string): number | null {
  const phone = normalizePhoneUa(person.phone)
  const buyer = store.customer.get(order.customer_id ?? 0)
  const isElsewhere =
    !buyer ||
    store.order.where('customer_id', buyer.id).some(({ id }) => id !== order.id) ||
    store.call.where('phone', buyer.phone).length > 0
  if (!isElsewhere && phone !== buyer.phone) {
    if (phone && order.marketplace === 'manual' && !customerByPhone(store, phone)) {
      store.customerPhone.remove(buyer.phone)
      store.customerPhone.put({ id: phone, customer: buyer.id })
      return store.customer.put({ ...buyer, phone, blackbox: null }).id
    }
    forget(store, buyer)
  }
  return customerOf(store, person, at)?.id ?? null
}

/** A slip that was deleted, or a buyer who asks to be forgotten. */
export const buyerGoes = on('order.deleted', ({ store, order }) => {
  const buyer = store.customer.get(order.customer_id ?? 0)
  if (!buyer) return
  // The deleted one may have been the slip that he was called by.
  if (store.order.where('customer_id', buyer.id).length > 0) renameBuyer(store, buyer.id)
  else forget(store, buyer)
})
