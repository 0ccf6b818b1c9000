import { normalizePhoneUa } from '@/core/format'
import type { Store } from '../core/facts'
import { refuse } from '../core/refusal'

/** A buyer; what they bought is counted from the orders. */
export interface CustomerFacts {
  id: number
  first_name: string
  last_name: string
  phone: string
  email: string
  tags: string[]
  notes: string
  created_at: string
  /** The phone in the base of buyers who don't collect their parcels. */
  blackbox: { hit: boolean; names: string[] } | null
}

declare module '../core/facts' {
  interface Facts {
    customer: CustomerFacts
    /** From a phone in the form "+380…" to its buyer. */
    customerPhone: { id: string; customer: number }
  }
}

/** `phone` in the form "+380…". */
export const customerByPhone = (store: Store, phone: string): CustomerFacts | undefined =>
  store.customer.get(store.customerPhone.get(phone)?.customer ?? 0)

export type Person = Pick<CustomerFacts, 'first_name' | 'last_name' | 'phone' | 'email'>

const WHOLE_NUMBER = 'Вкажіть повний номер телефону: +380 і ще 9 цифр'
/** For numbers that buyers type, or call: where a digit is missing, nobody learns of it later. */
export function wholePhone(typed: string, refusal = WHOLE_NUMBER): string {
  // Many leave the 0 out, or write the 8 of former times before it.
  const phone = normalizePhoneUa(typed.replace(/[^\d+]/g, '').replace(/^(?:80|0)?(?!3?80)([1-9]\d{8})$/, '0$1'))
  return /^\+380[1-9]\d{8}$/.test(phone) ? phone : refuse(400, refusal)
}

/** For an order. What is no number stays as it was typed, and so does a second one beside the first. */
export const phoneToKeep = (typed: string): string =>
  (typed.replace(/\D/g, '').length <= 15 && normalizePhoneUa(typed)) || typed

/** The buyer with this phone, made when there is none; without a readable phone there is no buyer. */
export function customerOf(store: Store, person: Person, at: string): CustomerFacts | null {
  const phone = normalizePhoneUa(person.phone)
  if (!phone) return null
  const known = customerByPhone(store, phone)
  if (known) {
    // Whoever has bought at the counter may have left nothing but a phone.
    const { first_name, last_name } = known.first_name || known.last_name ? known : person
    const email = known.email || person.email
    const isNews = first_name !== known.first_name || last_name !== known.last_name || email !== known.email
    return isNews ? store.customer.put({ ...known, first_name, last_name, email }) : known
  }
  const id = store.customer.nextId()
  store.customerPhone.put({ id: phone, customer: id })
  const { first_name, last_name, email } = person
  return store.customer.put({
    id,
    first_name,
    last_name,
    phone,
    email,
    tags: [],
    notes: '',
    created_at: at,
    blackbox: null,
  })
}
