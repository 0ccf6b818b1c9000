import { normalizePhoneUa, searchText } from '@/core/format'

type Told = string | null | undefined
const phoneKey = (phone: Told) => normalizePhoneUa(phone) || (phone ?? '').replace(/\D/g, '')
/** An order may hold two numbers; its buyer has the first. */
export const firstPhone = (phone: string) => (phone.replace(/\D/g, '').length > 15 ? normalizePhoneUa(phone) : phone)
const nameKey = (name: Told) => searchText(name).split(/\s+/).sort().join(' ')

interface Found {
  name?: Told
  phone?: Told
  phone_normalized?: Told
}
/**
 * The server finds any text within phones and names: "+380" alone, or a first name, would lead to a stranger. A short
 * record that tells neither is taken at its word.
 */
export function isBuyerMeant(found: Found | undefined, { phone, name }: { phone: string; name?: string }): boolean {
  const [key, wanted] = phone
    ? [phoneKey(found?.phone_normalized || found?.phone), phoneKey(phone)]
    : [nameKey(found?.name), nameKey(name)]
  return Boolean(wanted) && (!key || key === wanted)
}
/** Two numbers would be dialled as one. */
export const dialLink = (phone: string) => `tel:${firstPhone(phone)}`
