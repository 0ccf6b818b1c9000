import { isMarketplace } from '@/core/vocab/channels'
import { isCashOnDelivery } from '@/core/vocab/payments'
import type { OrderDetail } from '@/orders/order'
import { PAID_BESIDE } from '@/payments/paymentsContract'
import { isPriceAgreed, owedOnDelivery, paidBefore } from '@/waybills/cashOnDelivery'
import { rounded, sumOf } from '../core/money'
import type { OrderFacts } from './orderFacts'
import { cameBy, type Money, withPayment, withReceipt } from './orderMoney'
import { type Collected, tellPresent, withParcel } from './orderParcels'

// An order costs what people have set: the sum of its goods or of a firm's invoice, or what seller and buyer have agreed on
// instead. No payment changes that. What the parcel collects follows from the price and from what has come.

/** What the order has its parcel collect, unless the seller types another sum. */
export const sumToCollect = (order: OrderFacts): number =>
  isCashOnDelivery(order.payment_option_name) ? owedOnDelivery(order) : 0

/** What the order costs where the seller has a new waybill collect this sum, as far as he sets its price. */
export const agreedWith = (order: OrderFacts, sum: number): number | undefined =>
  isPriceAgreed(order, sum) ? rounded(paidBefore(order) + sum) : order.agreed_price
/** For a new waybill of an order with that price. */
export function collecting(asked: OrderFacts, sum: number): Collected {
  const order = reckoned({ ...asked, agreed_price: agreedWith(asked, sum) })
  return { collected: sum, typed: sum === sumToCollect(order) ? undefined : { sum, owed: owedOnDelivery(order) } }
}

/** What was paid beside a parcel, as the seller has said because that collects less. A receipt of it can't be unsaid. */
const paidBeside = ({ money, fiscal_prepay }: OrderFacts): Money =>
  fiscal_prepay?.receipt_id ? [] : money.filter(({ of }) => String(of).startsWith(PAID_BESIDE))
/** What a parcel that has left lacks of the price: with all that came, and what it is yet to collect. */
function missingOnWay(order: OrderFacts): number {
  const { parcel, collected = 0 } = order
  if (!parcel || parcel.category === 'created' || collected === 0) return 0
  return rounded(order.price - cameBy(order) - (parcel.category === 'delivered' ? 0 : collected))
}
/** What the seller has said of such a sum, or may say of it. Once a receipt tells the price, or a bank what was paid, that stands. */
export function toldSum(order: OrderFacts): OrderDetail['told_sum'] {
  const { price, agreed_price, amount_total, marketplace, fiscal } = order
  const paid = sumOf(paidBeside(order), ({ sum }) => sum)
  // A prepayment may have been noted that never came, and its parcel has collected the rest.
  const missing = missingOnWay(order)
  const isTold = agreed_price !== undefined || paid > 0 || missing > 0
  if (!isTold || isMarketplace(marketplace) || fiscal?.fiscal_code) return
  const rest = rounded(price - amount_total + paid) || missing
  return Math.abs(rest) < 1 ? undefined : { price, paid, rest }
}
/** The money of an order of which he says by now that so much was paid beside its parcel. */
export function withPaidBeside(order: OrderFacts, sum: number, of: string, at: string): Money {
  const told = paidBeside(order)
  const rest = order.money.filter((one) => !told.includes(one))
  return sum > 0 ? [{ by: 'typed', sum, of, at: told[0]?.at ?? at }, ...rest] : rest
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
  withCollected(withPayment(withReceipt(withParcel({ ...order, amount_total: order.agreed_price ?? order.price }))))
