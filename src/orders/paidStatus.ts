import { at } from '@/core/api/contract'
import { sendJson } from '@/core/api/requests'
import type { Question } from '@/core/askFirst'
import { isCanceledStatus, type StatusCode } from '@/core/vocab/orderStatuses'
import type { OrderRecord } from './order'

type Unpaid = Pick<OrderRecord, 'id' | 'marketplace' | 'payment_status'> & { status: StatusCode }

/**
 * A seller's own order has «Оплачено» among its statuses too: whoever chooses it means the money, not a word. A cancelled one
 * doesn't get that status, so it gets no money either.
 */
export const isPaidByStatus = (order: Omit<Unpaid, 'id'>, status: string | undefined) =>
  order.marketplace === 'manual' &&
  status === 'paid' &&
  order.payment_status !== 'paid' &&
  !isCanceledStatus(order.status)

export const paidQuestion = (orders: readonly Unpaid[], status: string | undefined): Question | null =>
  orders.some((order) => isPaidByStatus(order, status))
    ? {
        title: 'Гроші вже прийшли?',
        text: 'Замовлення вважатиметься оплаченим. Посилка, що ще не вирушила, не братиме з покупця грошей.',
        verb: 'Так, прийшли',
      }
    : null

/** The money is marked first: a status alone would let the parcel collect it once more. */
export const markPaidWith = async (status: string, order: Unpaid) =>
  isPaidByStatus(order, status) &&
  (await sendJson('POST', at('/api/orders/:id/mark-paid', { id: order.id }), {
    marketplace: order.marketplace,
    source: 'manual',
  }))
