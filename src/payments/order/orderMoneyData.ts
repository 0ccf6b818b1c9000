import { refreshKeys } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import type { OrderRecord } from '@/orders/order'
import { orderAddress, rereadOrder } from '@/orders/orderData'
import { checkMoney } from '@/orders/seenOrder'

/** Done once the order has been read again: until then the button would offer the same change. */
export async function savePaidMark({ id, marketplace }: OrderRecord, isPaid: boolean) {
  const body = isPaid ? { marketplace, source: 'manual' } : { marketplace, unset: true }
  try {
    await sendJson('POST', `${orderAddress(id)}/mark-paid`, body)
  } finally {
    await refreshKeys('/api/orders')
  }
}

async function sendToBuyer<T>(orderId: number, what: string, body?: object): Promise<Partial<T>> {
  const answer = await sendJson<T | null>('POST', `${orderAddress(orderId)}/${what}`, body)
  void refreshKeys('/api/chats')
  return answer ?? {}
}

export interface CardLinkAnswer {
  /** It has also reached the buyer. */
  ok: boolean
  via: string | null
  payment_url: string
}
/** The buyer is asked for no other sum than the seller sees. */
async function askForMoney<T>(order: OrderRecord, how: string) {
  await checkMoney(order, rereadOrder)
  return sendToBuyer<T>(order.id, how)
}
export const sendCardLink = (order: OrderRecord) => askForMoney<CardLinkAnswer>(order, 'payment-link')
export const sendRequisites = (order: OrderRecord) =>
  askForMoney<{ via: string; phone: string }>(order, 'send-requisites')
export const sendSms = (orderId: number, text: string) => sendToBuyer<{ phone: string }>(orderId, 'send-sms', { text })

export const readRequisitesText = async (orderId: number) =>
  (await readOnce<{ text?: string }>(`${orderAddress(orderId)}/requisites-text`)).text ?? ''
