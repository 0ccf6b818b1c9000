import { at } from '@/core/api/contract'
import { sendJson } from '@/core/api/requests'
import type { Question } from '@/core/askFirst'
import type { OrderRecord } from './order'

type Unpaid = Pick<OrderRecord, 'id' | 'marketplace' | 'payment_status'>

/** A seller's own order has «Оплачено» among its statuses too: whoever chooses it means the money, not a word. */
export const isPaidByStatus = ({ marketplace, payment_status }: Omit<Unpaid, 'id'>, status: string | undefined) =>
  marketplace === 'manual' && status === 'paid' && payment_status !== 'paid'

export const paidQuestion = (orders: readonly Unpaid[], status: string | undefined): Question | null =>
  orders.some((order) => isPaidByStatus(order, status))
    ? {
        title: 'Гроші вже прийшли?',
        text: 'Замовлення вважатиметься оплаченим, і посилка не братиме з покупця грошей.',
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
