import { at } from '@/core/api/contract'
import { normalizePhoneUa } from '@/core/format'
import type { CustomerDetail } from '@/crm/customer'
import '@/crm/crmContract'
import { apiGet } from '../api'

export const readBuyers = (q: string, offset?: number) => apiGet(at('/api/customers', { limit: 50, offset, q }))

/** The server matches any text: "+380" alone would find a stranger. */
function isSamePhone(one: string, other: string): boolean {
  const [first, second] = [one, other].map((phone) => normalizePhoneUa(phone) || phone.replace(/\D/g, ''))
  return Boolean(first) && first === second
}

export async function findBuyer(phone: string): Promise<CustomerDetail | null> {
  const [match] = (await apiGet(at('/api/customers', { q: phone, limit: 1 }))).items
  return match && isSamePhone(match.phone, phone) ? apiGet(at('/api/customers/:id', { id: match.id })) : null
}
