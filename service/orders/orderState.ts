import { orderPhase } from '@/core/vocab/orderPhases'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { isAwaitingPayment } from '@/orders/order'
import type { OrderFacts } from './orderFacts'

// What follows from an order's status together with its money or its parcel.

/** Without a parcel, the buyer has fetched the goods and paid for them there. */
export const isFetched = (order: OrderFacts): boolean => !order.ttn && orderPhase(order) === 'done'

/** Its money should be here by now: the buyer was to pay first, or the carrier has handed it over and brought less. */
export const isOverdue = (order: OrderFacts) =>
  isAwaitingPayment(order) ||
  (isCashOnDelivery(order.payment_option_name) &&
    order.payment_status === 'unpaid' &&
    order.parcel?.category === 'delivered')
