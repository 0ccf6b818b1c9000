import { isSentBack } from '@/core/vocab/delivery'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { isPriceAgreed, owedOnDelivery, paidBefore } from '@/waybills/cashOnDelivery'
import { rounded } from '../core/money'
import type { OrderFacts } from './orderFacts'
import { cameBy, withPayment, withReceipt } from './orderMoney'
import { type Collected, presentOf, tellPresent, withParcel } from './orderParcels'

// What an order costs, and what its parcel collects, follow from its own price, from its money, and from the sum that the
// seller has typed for the present parcel.

/** What the order has its parcel collect, unless the seller types another sum. */
export const sumToCollect = (order: OrderFacts): number =>
  isCashOnDelivery(order.payment_option_name) ? owedOnDelivery(order) : 0

/** For a new waybill: it collects this sum. */
export function collecting(order: OrderFacts, sum: number): Collected {
  if (sum === sumToCollect(order)) return { collected: sum }
  const price = isPriceAgreed(order, sum) ? rounded(paidBefore(order) + sum) : undefined
  return { collected: sum, typed: { sum, owed: owedOnDelivery(order), price } }
}

const isInReceipt = ({ fiscal }: OrderFacts, price: number) => Boolean(fiscal?.fiscal_code) && fiscal?.amount === price

/** What seller and buyer have agreed on for the present parcel. */
export function agreedPrice(order: OrderFacts): number | undefined {
  const { price, money } = order
  const { typed, ttn } = presentOf(order)
  if (!typed?.price || isInReceipt(order, typed.price)) return typed?.price
  // Once just what the parcel leaves out has come, or the whole price, that was no discount.
  const inAdvance = money.filter(({ of }) => of !== ttn)
  const isLeftOut = Math.round(price - cameBy({ money: inAdvance })) === typed.sum
  const isPrepaid = isLeftOut && !money.some(({ by }) => by === 'marked')
  const isWhole = typed.price < price && Math.abs(price - cameBy(order)) < 1
  return isPrepaid || isWhole ? undefined : typed.price
}
/** What the order costs once its parcel has collected that: one that is refused, or taken off, never does. */
export function agreedTotal(order: OrderFacts): number {
  const isToCome = order.typed && !isSentBack(order.parcel?.category)
  return (isToCome && agreedPrice(order)) || order.amount_total
}
export const atAgreedPrice = (order: OrderFacts): OrderFacts => ({ ...order, amount_total: agreedTotal(order) })

/** What was agreed on holds once the parcel is delivered, the buyer has paid just that, or a receipt says so. */
function withPrice(order: OrderFacts): OrderFacts {
  const agreed = agreedPrice(order)
  const isDelivered = presentOf(order).parcel?.category === 'delivered'
  const isHeld = agreed && (isDelivered || agreed - cameBy(order) < 1 || isInReceipt(order, agreed))
  return { ...order, amount_total: isHeld ? agreed : order.price }
}

/** What the buyer pays when he takes the order's parcel. */
export const collectedFor = (order: OrderFacts): number => order.collected ?? sumToCollect(order)

function sumNow(order: OrderFacts): number {
  const { typed } = order
  if (!typed) return sumToCollect(order)
  const agreed = agreedPrice(order)
  if (agreed) return Math.max(0, Math.round(rounded(agreed - paidBefore(order))))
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
  withCollected(withPayment(withPrice(withReceipt(withParcel(order)))))
