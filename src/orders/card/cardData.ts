import { at } from '@/core/api/contract'
import { setRead, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'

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

interface FoundCustomer {
  id?: number
}
/** The buyer's record, by phone or name. */
export async function findCustomerId(words: string): Promise<number | null> {
  const found: { items?: FoundCustomer[]; customers?: FoundCustomer[] } = await readOnce(
    at('/api/customers', { q: words, limit: 1 }),
  )
  return (found.items ?? found.customers)?.[0]?.id ?? null
}
