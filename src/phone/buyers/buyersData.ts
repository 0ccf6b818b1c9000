import { normalizePhoneUa } from '@/core/format'
import type { CustomerDetail, CustomerList } from '@/crm/customer'
import { apiGet } from '../api'
import { inQuery } from '../screen_kit/workData'

export const readBuyers = (query: string, offset = 0) =>
  apiGet<CustomerList>(`/api/customers?limit=50${offset ? `&offset=${offset}` : ''}${query && `&q=${inQuery(query)}`}`)

/** The server matches any text: "+380" alone would find a stranger. */
function isSamePhone(one: string, other: string): boolean {
  const [first, second] = [one, other].map((phone) => normalizePhoneUa(phone) || phone.replace(/\D/g, ''))
  return Boolean(first) && first === second
}

export async function findBuyer(phone: string): Promise<CustomerDetail | null> {
  const [match] = (await apiGet<CustomerList>(`/api/customers?q=${inQuery(phone)}&limit=1`)).items
  return match && isSamePhone(match.phone, phone) ? apiGet<CustomerDetail>(`/api/customers/${match.id}`) : null
}
