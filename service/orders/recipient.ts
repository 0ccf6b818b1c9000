import { fullName, normalizePhoneUa } from '@/core/format'
import { isHandle, isSameBySound, isSpeltAlike, isWithin, type PersonName, splitName } from '@/core/personName'
import { parcelRecipient } from '@/orders/order'
import { lastDigits, receiversPhones } from '@/orders/parcelDoubts'
import type { Store } from '../core/facts'
import { correctedBuyer, renameBuyer } from '../crm/buyerNames'
import { phoneToKeep } from '../crm/customerFacts'
import { editOrder, type OrderFacts } from './orderFacts'

const numberOf = (phone: string) => normalizePhoneUa(phone) || phone
const isSamePhone = (one: string, other: string) => numberOf(one) === numberOf(other)
/** People write the surname first, or last, and leave the patronymic out, or the surname. */
const isSamePerson = (one: string, other: string, isSame: typeof isSameBySound) =>
  isWithin(one, other, isSame) || isWithin(other, one, isSame)

/** The buyer as the order names him; a messenger's handle is no name. */
function namedBuyer({ client_first_name, client_last_name }: OrderFacts): PersonName {
  const isNamed = !isHandle(fullName(client_first_name, client_last_name))
  return isNamed ? { first_name: client_first_name, last_name: client_last_name } : { first_name: '', last_name: '' }
}

/** Buyer and receiver are two people until name or phone says that they are one. */
function isBuyer({ name, phone }: { name: string; phone: string }, order: OrderFacts): boolean {
  // Her number beside the buyer's name: the form was filled in by half.
  if (receiversPhones(order).includes(lastDigits(phone))) return false
  const { first_name, last_name } = namedBuyer(order)
  const buyer = fullName(first_name, last_name)
  if (buyer) return isSamePerson(name, buyer, isSamePhone(phone, order.phone) ? isSameBySound : isSpeltAlike)
  return !order.phone || isSameBySound(numberOf(phone), numberOf(order.phone))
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
  const buyer = namedBuyer(order)
  // The form shows the known name, the first name first; where half of it is missing, it asks for the surname first.
  const meant = splitName(name, { known: buyer, asksSurnameFirst: !known.name.trim().includes(' ') })
  if (!isBuyer({ name, phone: typed }, order)) {
    const recipient = {
      recipient_first_name: meant.first_name,
      recipient_last_name: meant.last_name,
      recipient_phone: phone,
    }
    return editOrder(store, order, { ...place, ...recipient }, at)
  }
  const { first_name, last_name } = isWithin(name, fullName(buyer.first_name, buyer.last_name)) ? buyer : meant
  const client = { client_first_name: first_name, client_last_name: last_name }
  const person = { first_name, last_name, phone, email: order.email }
  const customer_id = correctedBuyer(store, order, person, at)
  const nobodyElse = { recipient_first_name: '', recipient_last_name: '', recipient_phone: '' }
  const corrected = editOrder(store, order, { ...place, ...client, ...nobodyElse, phone, customer_id }, at)
  renameBuyer(store, customer_id)
  return corrected
}
