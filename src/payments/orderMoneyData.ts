import { at } from '@/core/api/contract'
import { refreshKeys } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import type { Question } from '@/core/askFirst'
import { showToast } from '@/core/events'
import type { OrderRecord } from '@/orders/order'
import { rereadOrder } from '@/orders/orderData'
import { writeAfterPapers } from '@/orders/orderWrites'
import { owes } from '@/orders/owes'
import { checkMoney, type SeenOrder } from '@/orders/seenOrder'
import { moneyOf, paidBefore } from '@/waybills/cashOnDelivery'
import { type CardLinkAnswer, PAID_BESIDE, TYPED_PAYMENT } from './paymentsContract'

export function savePaidMark({ id, marketplace }: OrderRecord, isPaid: boolean) {
  const mark = isPaid ? { marketplace, source: 'manual' } : { marketplace, unset: true as const }
  return writeAfterPapers(
    id,
    () => sendJson('POST', at('/api/orders/:id/mark-paid', { id }), mark),
    (now) => (now.payment_status === 'paid') === isPaid,
  )
}

/** Names a prepayment that the seller types in, so that it counts once however often it is sent. */
export const newPrepayment = () => `${TYPED_PAYMENT}${crypto.randomUUID()}`
export const newPaidBeside = () => `${PAID_BESIDE}${crypto.randomUUID()}`
/** Noted as a bank's payment of a part is: the mark «Оплачено» would stand for all of it. */
export const sendPrepaid = ({ id, marketplace }: SeenOrder, amount: number, txn_id: string) =>
  sendJson('POST', at('/api/orders/:id/mark-paid', { id }), { source: 'mono', marketplace, txn_id, amount })
export const savePrepaid = (order: SeenOrder, amount: number, txn_id: string) =>
  writeAfterPapers(
    order.id,
    () => sendPrepaid(order, amount, txn_id),
    (now) => paidBefore(now) > paidBefore(order),
  )

/** What was noted as paid in advance has not come, or all that was paid went back. */
export const sendPrepaidGone = ({ id, ...order }: SeenOrder) =>
  sendJson('DELETE', at('/api/orders/:id/prepayment', { id, too_much: moneyOf(order).tooMuch > 0 }))
export const savePrepaidGone = (order: SeenOrder) =>
  writeAfterPapers(
    order.id,
    () => sendPrepaidGone(order),
    (now) => moneyOf(now).came !== moneyOf(order).came,
  )

/** The seller has told otherwise why a parcel collects another sum than the order's own price. */
export const saveToldSum = ({ id }: SeenOrder, told: { price: number; paid: number }) =>
  writeAfterPapers(
    id,
    () => sendJson('PUT', at('/api/orders/:id/told-sum', { id }), told),
    (now) => now.amount_total === told.price && (now.told_sum?.paid ?? 0) === told.paid,
  )

/** Before the buyer is asked for money that he may have paid. */
export function askingAgain(order: OrderRecord): Question | null {
  const { doubt } = owes(order)
  return doubt ? { title: 'Усе одно попросити оплату?', text: doubt, verb: 'Попросити' } : null
}

async function reaching<T>(message: Promise<T>) {
  const answer = await message
  void refreshKeys('/api/chats')
  return answer
}
/** The buyer is asked for no other sum than the seller sees. */
export async function sendCardLink(order: OrderRecord) {
  await checkMoney(order, rereadOrder)
  return reaching(sendJson('POST', at('/api/orders/:id/payment-link', { id: order.id })))
}
export async function sendRequisites(order: OrderRecord) {
  await checkMoney(order, rereadOrder)
  return reaching(sendJson('POST', at('/api/orders/:id/send-requisites', { id: order.id })))
}
export const requisitesSentText = ({ via, phone }: Awaited<ReturnType<typeof sendRequisites>>) =>
  via === 'sms' ? `Реквізити надіслано SMS${phone ? ` на ${phone}` : ''}` : 'Реквізити надіслано в чат'
export const cardLinkSentText = ({ via }: Partial<CardLinkAnswer>) =>
  via === 'sms' ? 'Посилання надіслано SMS' : 'Посилання надіслано в чат'
/** For whoever has left the order meanwhile: they would else ask the buyer again. */
export const tellLater = (orderNo: string, title: string, ok = true) =>
  showToast({ ok, title, text: `Замовлення ${orderNo}` })
export const sendSms = (id: number, text: string) =>
  reaching(sendJson('POST', at('/api/orders/:id/send-sms', { id }), { text }))

export async function readRequisites(id: number) {
  const requisites = await readOnce(at('/api/orders/:id/requisites-text', { id }))
  // An empty text would be copied, and called copied.
  if (!requisites.text) throw new Error('Сервер не дав реквізитів цього замовлення')
  return requisites
}
