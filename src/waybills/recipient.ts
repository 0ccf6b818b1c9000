import { fullName } from '@/core/format'
import { type OrderDetail, parcelRecipient } from '@/orders/order'

/** What orders of some channels carry in place of the usual members. */
interface SpareMembers {
  first_name?: string
  last_name?: string
  recipient_name?: string
  client_name?: string
  address?: string
  price?: number
}
type AnyOrder = OrderDetail & SpareMembers

const firstOf = (...texts: (string | null | undefined)[]) => texts.map((text) => text?.trim()).find(Boolean) ?? ''
const joined = (person: { first_name?: string; last_name?: string } | undefined) =>
  fullName(person?.first_name, person?.last_name)

/** Whom and where a parcel goes to, wherever the channel has put it. */
export function parcelAddress(order: AnyOrder): { name: string; phone: string; address: string } {
  const { raw, recipient_name, client_name, recipient_phone, delivery_address, address } = order
  const known = parcelRecipient(order)
  const person = raw?.delivery_recipient ?? raw?.client
  return {
    name: firstOf(known.name, joined(order), joined(person), recipient_name, client_name),
    phone: firstOf(known.phone, raw?.phone, raw?.client_phone, person?.phone, recipient_phone),
    address: firstOf(delivery_address, raw?.delivery_address, address),
  }
}

export const orderTotal = ({ amount_total, price }: Pick<AnyOrder, 'amount_total' | 'price'>): number | null =>
  amount_total || price || null
