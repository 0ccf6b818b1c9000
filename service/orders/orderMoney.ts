import { orderPhase } from '@/core/vocab/orderPhases'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { isAwaitingPayment } from '@/orders/order'
import { prepaidPart } from '@/waybills/cashOnDelivery'
import { rounded } from '../core/money'
import type { OrderFacts } from './orderFacts'

// What has come for an order, and what is still owed. Whoever asks for money, takes it or counts it asks here.

/** What is said to have come in advance, by the seller or by a receipt, and what no bank has told of yet. */
export const toldPart = (order: OrderFacts) => rounded(prepaidPart(order) - order.prepaid + (order.prepaid_told ?? 0))

/** What a payment of a part makes of what has come in advance; `told` is what it takes the place of. */
export const withPart = (order: OrderFacts, amount: number, told: number) => ({
  prepaid: rounded(prepaidPart(order) - told + amount),
  prepaid_told: rounded(toldPart(order) - told),
})

/** Without a parcel, the buyer has fetched the goods and paid for them there. */
export const isFetched = (order: OrderFacts): boolean => !order.ttn && orderPhase(order) === 'done'

type Collecting = Pick<OrderFacts, 'payment_option_name' | 'parcel' | 'customer_return'>
/** Nobody waits for money that the carrier will collect, only for what he has not, while the buyer keeps the goods. */
export function unpaidStatus({ payment_option_name, parcel, customer_return }: Collecting) {
  const isKept = parcel?.category === 'delivered' && customer_return?.state !== 'received'
  return isCashOnDelivery(payment_option_name) && !isKept ? '' : 'unpaid'
}

/** Whether its money is awaited: with cash on delivery that follows from where its goods are. */
export const statusNow = (order: OrderFacts): OrderFacts['payment_status'] =>
  order.payment_status === 'paid' || !isCashOnDelivery(order.payment_option_name)
    ? order.payment_status
    : unpaidStatus(order)

/** Its money should be here by now: the buyer was to pay first, or the carrier has handed it over and brought less. */
export const isOverdue = (order: OrderFacts) =>
  isAwaitingPayment(order) ||
  (isCashOnDelivery(order.payment_option_name) &&
    order.payment_status === 'unpaid' &&
    order.parcel?.category === 'delivered')
