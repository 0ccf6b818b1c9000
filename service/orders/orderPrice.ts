import { isCashOnDelivery } from '@/core/vocab/payments'
import { isPriceAgreed, owedOnDelivery, paidBefore } from '@/waybills/cashOnDelivery'
import { rounded } from '../core/money'
import type { OrderFacts } from './orderFacts'
import { withPayment, withReceipt } from './orderMoney'
import { type Collected, tellPresent, withParcel } from './orderParcels'

// An order costs what people have set: the sum of its goods, a firm's invoice, or what the seller has typed for its parcel.
// No payment changes that. What the parcel collects follows from the price and from what has come.

/** What the order has its parcel collect, unless the seller types another sum. */
export const sumToCollect = (order: OrderFacts): number =>
  isCashOnDelivery(order.payment_option_name) ? owedOnDelivery(order) : 0

/** For a new waybill that collects this sum. Where the seller sets the price, the order costs just that with it. */
export function collecting(asked: OrderFacts, sum: number): Collected {
  const agreed = isPriceAgreed(asked, sum) ? rounded(paidBefore(asked) + sum) : undefined
  const order = agreed ? reckoned({ ...asked, price: agreed }) : asked
  const typed = sum === sumToCollect(order) ? undefined : { sum, owed: owedOnDelivery(order) }
  return { collected: sum, typed, agreed }
}

/** What the buyer pays when he takes the order's parcel. */
export const collectedFor = (order: OrderFacts): number => order.collected ?? sumToCollect(order)

function sumNow(order: OrderFacts): number {
  const { typed } = order
  if (!typed) return sumToCollect(order)
  const owed = owedOnDelivery(order)
  return owed === typed.owed ? typed.sum : Math.min(typed.sum, owed)
}
/** Until the parcel leaves, it collects what follows from the order as it is now, whatever came first. */
function withCollected(order: OrderFacts): OrderFacts {
  if (order.collected === undefined || order.parcel?.category !== 'created') return order
  const collected = sumNow(order)
  return { ...order, collected, parcels: tellPresent(order, { collected }) }
}

/** The order with all that follows from its price, its money and its parcels. */
export const reckoned = (order: OrderFacts): OrderFacts =>
  withCollected(withPayment(withReceipt(withParcel({ ...order, amount_total: order.price }))))
