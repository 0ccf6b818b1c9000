import { isCashOnDelivery } from '@/core/vocab/payments'
import { isAwaitingPayment } from '@/orders/order'
import { prepaidPart } from '@/waybills/cashOnDelivery'
import { rounded } from '../core/money'
import type { OrderFacts } from './orderFacts'

// What has come for an order, and what is still owed. Whoever asks for money, takes it or counts it asks here.

/** What is said to have come in advance, by the seller or by a receipt, and what no bank has told of yet. */
const toldPart = (order: OrderFacts) => rounded(prepaidPart(order) - order.prepaid + (order.prepaid_told ?? 0))

/** Whether a payment is the very money that the order has counted already. */
export const isToldOf = (order: OrderFacts, amount: number) => amount > 0 && toldPart(order) === amount

/** What a payment of a part makes of what has come in advance. */
export const withPart = (order: OrderFacts, amount: number): Pick<OrderFacts, 'prepaid' | 'prepaid_told'> =>
  isToldOf(order, amount)
    ? { prepaid: prepaidPart(order), prepaid_told: 0 }
    : { prepaid: rounded(order.prepaid + amount), prepaid_told: order.prepaid_told }

/** Nobody waits for money that the carrier will collect, only for what he has not. */
export const unpaidStatus = ({ payment_option_name, parcel }: Pick<OrderFacts, 'payment_option_name' | 'parcel'>) =>
  isCashOnDelivery(payment_option_name) && parcel?.category !== 'delivered' ? '' : 'unpaid'

/** Its money should be here by now: the buyer was to pay first, or the carrier has handed it over and brought less. */
export const isOverdue = (order: OrderFacts) =>
  isAwaitingPayment(order) ||
  (isCashOnDelivery(order.payment_option_name) &&
    order.payment_status === 'unpaid' &&
    order.parcel?.category === 'delivered')
