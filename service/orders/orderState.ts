import { orderPhase } from '@/core/vocab/orderPhases'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { isAwaitingPayment } from '@/orders/order'
import type { OrderFacts } from './orderFacts'

// What follows from an order's status together with its money or its parcel.

/** Without a parcel, the buyer has fetched the goods and paid for them there. */
export const isFetched = (order: OrderFacts): boolean => !order.ttn && orderPhase(order) === 'done'

/** The carrier has handed it over and brought less than the buyer owed. */
export const isCollectedShort = (order: OrderFacts) =>
  isCashOnDelivery(order.payment_option_name) &&
  order.payment_status === 'unpaid' &&
  order.parcel?.category === 'delivered'
/** Its money should be here by now. */
export const isOverdue = (order: OrderFacts) => isAwaitingPayment(order) || isCollectedShort(order)
