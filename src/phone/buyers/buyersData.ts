import { at } from '@/core/api/contract'
import { firstPhone, isBuyerMeant } from '@/crm/foundBuyer'
import '@/crm/crmContract'
import { apiGet } from '../api'

export const readBuyers = (q: string, offset?: number) => apiGet(at('/api/customers', { limit: 50, offset, q }))

/** Null: nobody has this number. */
export async function findBuyer(phone: string): Promise<number | null> {
  const [match] = (await apiGet(at('/api/customers', { q: firstPhone(phone), limit: 1 }))).items
  return match && isBuyerMeant(match, { phone }) ? match.id : null
}
