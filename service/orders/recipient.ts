import { fullName, normalizePhoneUa } from '@/core/format'
import { parcelRecipient } from '@/orders/order'
import type { Store } from '../core/facts'
import { renameBuyer } from '../crm/buyerNames'
import { customerOf, phoneToKeep } from '../crm/customerFacts'
import { editOrder, type OrderFacts } from './orderFacts'

const wordsOf = (name: string) => name.trim().toLowerCase().split(/\s+/)
const isWithin = (part: string, name: string) => wordsOf(part).every((word) => wordsOf(name).includes(word))
/** People write the surname first, or last, and leave the patronymic out, or the surname. */
const isSamePerson = (one: string, other: string) => isWithin(one, other) || isWithin(other, one)
const isSamePhone = (one: string, other: string) => one === other || normalizePhoneUa(one) === normalizePhoneUa(other)

/** First name and surname. The form shows them in this order; one that knows no name asks for the surname first. */
function namesIn(name: string, order: OrderFacts): [first: string, last: string] {
  const [first = '', ...rest] = name.trim().split(/\s+/)
  const last = rest.join(' ')
  const isSurnameFirst = !parcelRecipient(order).name || isWithin(first, order.client_last_name)
  return isSurnameFirst && last ? [last, first] : [first, last]
}

type Place = Partial<Pick<OrderFacts, 'delivery_address' | 'np_address' | 'raw'>>

/**
 * What the seller has corrected in a waybill's form holds for the order: its next parcel, its messages and its search go
 * by it. Another name is somebody who receives the parcel for the buyer; with the buyer's own name the phone is his.
 */
export function correctRecipient(
  store: Store,
  order: OrderFacts,
  { name, phone: typed, ...place }: { name: string; phone: string } & Place,
  at: string,
): OrderFacts {
  const known = parcelRecipient(order)
  if (isWithin(name, known.name) && isSamePhone(typed, known.phone))
    return Object.keys(place).length > 0 ? editOrder(store, order, place, at) : order
  const phone = phoneToKeep(typed)
  const [first_name, last_name] = namesIn(name, order)
  const buyer = fullName(order.client_first_name, order.client_last_name)
  if (buyer && !isSamePerson(name, buyer)) {
    const recipient = { recipient_first_name: first_name, recipient_last_name: last_name, recipient_phone: phone }
    return editOrder(store, order, { ...place, ...recipient }, at)
  }
  const client = isWithin(name, buyer)
    ? { client_first_name: order.client_first_name, client_last_name: order.client_last_name }
    : { client_first_name: first_name, client_last_name: last_name }
  const person = { first_name: client.client_first_name, last_name: client.client_last_name, phone, email: order.email }
  const customer_id = customerOf(store, person, at)?.id ?? null
  const nobodyElse = { recipient_first_name: '', recipient_last_name: '', recipient_phone: '' }
  const corrected = editOrder(store, order, { ...place, ...client, ...nobodyElse, phone, customer_id }, at)
  renameBuyer(store, customer_id)
  return corrected
}
