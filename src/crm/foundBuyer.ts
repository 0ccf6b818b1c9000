import { normalizePhoneUa, searchText } from '@/core/format'

const phoneKey = (phone = '') => normalizePhoneUa(phone) || phone.replace(/\D/g, '')
const nameKey = (name = '') => searchText(name).split(/\s+/).sort().join(' ')

interface Found {
  name?: string
  phone?: string
  phone_normalized?: string
}
/** The server finds any text within phones and names: "+380" alone, or a first name, would lead to a stranger. */
export function isBuyerMeant(found: Found | undefined, { phone, name }: { phone: string; name?: string }): boolean {
  const [key, wanted] = phone
    ? [phoneKey(found?.phone_normalized || found?.phone), phoneKey(phone)]
    : [nameKey(found?.name), nameKey(name)]
  return Boolean(key) && key === wanted
}
