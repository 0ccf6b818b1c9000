import { refreshKeys } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import type { OrderRecord } from '@/orders/order'
import { orderAddress } from '@/orders/orderData'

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
export const sendCardLink = (orderId: number) => sendToBuyer<CardLinkAnswer>(orderId, 'payment-link')
export const sendRequisites = (orderId: number) =>
  sendToBuyer<{ via: string; phone: string }>(orderId, 'send-requisites')
export const sendSms = (orderId: number, text: string) => sendToBuyer<{ phone: string }>(orderId, 'send-sms', { text })

export const readRequisitesText = async (orderId: number) =>
  (await readOnce<{ text?: string }>(`${orderAddress(orderId)}/requisites-text`)).text ?? ''
