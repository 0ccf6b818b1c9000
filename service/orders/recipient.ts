import { fullName, normalizePhoneUa } from '@/core/format'
import { parcelRecipient } from '@/orders/order'
import type { Store } from '../core/facts'
import { correctedBuyer, renameBuyer } from '../crm/buyerNames'
import { phoneToKeep } from '../crm/customerFacts'
import { editOrder, type OrderFacts } from './orderFacts'

const wordsOf = (name: string) => name.trim().toLowerCase().split(/\s+/)
type Compare = (one: string, other: string) => boolean
const isWithin = (part: string, name: string, isSame: Compare = Object.is) =>
  wordsOf(part).every((word) => wordsOf(name).some((other) => isSame(word, other)))
/** But for one letter that is wrong, missing or too much, or two that have changed places: names are typed by ear. */
function isSameBySound(one: string, other: string): boolean {
  const shorter = Math.min(one.length, other.length)
  let [start, end] = [0, 0]
  while (start < shorter && one[start] === other[start]) start++
  while (end < shorter - start && one.at(-1 - end) === other.at(-1 - end)) end++
  const [left, right] = [one.slice(start, one.length - end), other.slice(start, other.length - end)]
  return Math.max(left.length, right.length) < 2 || (left.length === 2 && left === [...right].reverse().join(''))
}
/** People write the surname first, or last, and leave the patronymic out, or the surname. */
const isSamePerson = (one: string, other: string, isSame?: Compare) =>
  isWithin(one, other, isSame) || isWithin(other, one, isSame)
const isSamePhone = (one: string, other: string) => one === other || normalizePhoneUa(one) === normalizePhoneUa(other)

/** First name and surname. The form shows them in this order; one that knows no name asks for the surname first. */
function namesIn(name: string, order: OrderFacts): [first: string, last: string] {
  const [first = '', ...rest] = name.trim().split(/\s+/)
  const last = rest.join(' ')
  const isSurnameFirst = !parcelRecipient(order).name || isWithin(first, order.client_last_name, isSameBySound)
  return isSurnameFirst && last ? [last, first] : [first, last]
}

type Place = Partial<Pick<OrderFacts, 'delivery_address' | 'np_address' | 'raw'>>

/**
 * What the seller has corrected in a waybill's form holds for the order: its next parcel, its messages and its search go
 * by it. Another name is somebody who receives the parcel for the buyer; with the buyer's own name the phone is his, and
 * with his phone a name that sounds the same is his too, without its slips.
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
  const isSame = isSamePhone(typed, order.phone) ? isSameBySound : undefined
  if (buyer && !isSamePerson(name, buyer, isSame)) {
    const recipient = { recipient_first_name: first_name, recipient_last_name: last_name, recipient_phone: phone }
    return editOrder(store, order, { ...place, ...recipient }, at)
  }
  const client = isWithin(name, buyer)
    ? { client_first_name: order.client_first_name, client_last_name: order.client_last_name }
    : { client_first_name: first_name, client_last_name: last_name }
  const person = { first_name: client.client_first_name, last_name: client.client_last_name, phone, email: order.email }
  const customer_id = correctedBuyer(store, order, person, at)
  const nobodyElse = { recipient_first_name: '', recipient_last_name: '', recipient_phone: '' }
  const corrected = editOrder(store, order, { ...place, ...client, ...nobodyElse, phone, customer_id }, at)
  renameBuyer(store, customer_id)
  return corrected
}
