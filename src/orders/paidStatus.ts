import { at } from '@/core/api/contract'
import { sendJson } from '@/core/api/requests'
import type { Question } from '@/core/askFirst'
import { orderPhase } from '@/core/vocab/orderPhases'
import { isCanceledStatus, type StatusCode } from '@/core/vocab/orderStatuses'
import type { OrderRecord } from './order'

export type Unpaid = Pick<OrderRecord, 'id' | 'marketplace' | 'payment_status'> & { status: StatusCode }

/**
 * A seller's own order has «Оплачено» among its statuses too: whoever chooses it means the money, not a word. A cancelled one
 * doesn't get that status, so it gets no money either.
 */
export const isPaidByStatus = (order: Omit<Unpaid, 'id'>, status: string) =>
  order.marketplace === 'manual' &&
  status === 'paid' &&
  order.payment_status !== 'paid' &&
  !isCanceledStatus(order.status)

const FOR_PARCEL = 'Замовлення вважатиметься оплаченим. Посилка, що ще не вирушила, не братиме з покупця грошей.'
/** What was handed over would be packed and sent once more. */
const FROM_DONE =
  'Виконане замовлення знову стане до роботи. Щоб лише записати гроші, скасуйте й натисніть «Оплачено» в картці замовлення.'

export function paidQuestion(orders: readonly Unpaid[], status: string): Question | null {
  const paid = orders.filter((order) => isPaidByStatus(order, status))
  if (paid.length === 0) return null
  const isAnyDone = paid.some((order) => orderPhase(order) === 'done')
  return { title: 'Гроші вже прийшли?', text: isAnyDone ? FROM_DONE : FOR_PARCEL, verb: 'Так, прийшли' }
}

/** The money is marked first: a status alone would let the parcel collect it once more. */
export const markPaidWith = async (status: string, order: Unpaid) =>
  isPaidByStatus(order, status) &&
  (await sendJson('POST', at('/api/orders/:id/mark-paid', { id: order.id }), {
    marketplace: order.marketplace,
    source: 'manual',
  }))
