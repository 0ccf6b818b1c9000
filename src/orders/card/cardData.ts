import { at } from '@/core/api/contract'
import { setRead, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import type { CustomerRecord } from '@/crm/customer'
import { firstPhone, isBuyerMeant } from '@/crm/foundBuyer'

const chatAddress = (id: number) => at('/api/chats/find-by-order/:id', { id })

/** The chat with this order's buyer: null where none can be found, and undefined until that is known. */
export function useOrderChat(orderPk: number): number | null | undefined {
  const { data, error } = useRead(chatAddress(orderPk))
  return data || error ? (data?.thread_id ?? null) : undefined
}

export async function askForReview(orderPk: number) {
  const chat = await sendJson('POST', '/api/chats/send-review-request', { order_pk: orderPk })
  if (chat.thread_id) setRead(chatAddress(orderPk), chat)
}

/** Whether there were calls with this number; the list of calls reads the same address. */
export function useHasCalls(phone: string | null): boolean {
  const { data } = useRead(phone ? at('/api/binotel/calls', { phone }) : null)
  return Boolean(data?.connected && data.items?.length)
}

interface FoundCustomers {
  items?: Partial<CustomerRecord>[]
  customers?: Partial<CustomerRecord>[]
  total?: number
}
/** The buyer's record, by phone. Without one it is by name, where nobody else has that. */
export async function findCustomerId(buyer: { phone: string; name: string }): Promise<number | null> {
  const found: FoundCustomers = await readOnce(
    at('/api/customers', { q: firstPhone(buyer.phone || buyer.name), limit: 1 }),
  )
  const [match] = found.items ?? found.customers ?? []
  const isAlone = Boolean(buyer.phone) || !found.total || found.total === 1
  return (isAlone && isBuyerMeant(match, buyer) && match?.id) || null
}
