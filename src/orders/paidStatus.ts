import { at } from '@/core/api/contract'
import { sendJson } from '@/core/api/requests'
import type { Question } from '@/core/askFirst'
import { isOwnSale } from '@/core/vocab/channels'
import { orderPhase } from '@/core/vocab/orderPhases'
import { isCanceledStatus, type StatusCode } from '@/core/vocab/orderStatuses'
import type { OrderRecord } from './order'

export type Unpaid = Pick<OrderRecord, 'id' | 'marketplace' | 'payment_status'> & { status: StatusCode }

/**
 * An order of no marketplace has «Оплачено» among its statuses too: whoever chooses it means the money, not a word. A cancelled
 * one doesn't get that status, so it gets no money either.
 */
export const isPaidByStatus = (order: Omit<Unpaid, 'id'>, status: string) =>
  isOwnSale(order.marketplace) &&
  status === 'paid' &&
  order.payment_status !== 'paid' &&
  !isCanceledStatus(order.status)

const FOR_PARCEL = 'Замовлення вважатиметься оплаченим. Посилка, що ще не вирушила, не братиме з покупця грошей.'
/** What was handed over would be packed and sent once more. */
const FROM_DONE =
  'Виконане замовлення знову стане до роботи. Щоб лише записати гроші, скасуйте й натисніть «Оплачено» в картці замовлення.'

export function paidQuestion(orders: readonly Unpaid[], status: string): Question | null {
  const isAnyDone = status === 'paid' && orders.some((order) => orderPhase(order) === 'done')
  if (orders.some((order) => isPaidByStatus(order, status)))
    return { title: 'Гроші вже прийшли?', text: isAnyDone ? FROM_DONE : FOR_PARCEL, verb: 'Так, прийшли' }
  return isAnyDone ? { title: 'Повернути виконане до роботи?', text: FROM_DONE, verb: 'Повернути' } : null
}

/** The money is marked first: a status alone would let the parcel collect it once more. */
export const markPaidWith = async (status: string, order: Unpaid) =>
  isPaidByStatus(order, status) &&
  (await sendJson('POST', at('/api/orders/:id/mark-paid', { id: order.id }), {
    marketplace: order.marketplace,
    source: 'manual',
  }))
