import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import type { IncomingDoubt } from '@/shops/incomings'
import { dueOf, paidBefore } from '@/waybills/cashOnDelivery'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { refuse } from '../core/refusal'
import { isRefused } from '../orders/orderEconomics'
import type { OrderFacts } from '../orders/orderFacts'
import { toldPart } from '../orders/orderMoney'
import { agreedPrice, agreedTotal, collectedFor } from '../orders/orderPrice'
import { owedFor } from '../orders/orderState'

const isOnItsWay = ({ parcel }: OrderFacts) => ['in_transit', 'arrived'].includes(parcel?.category ?? '')

/** What the buyer may still pay to the seller. What a parcel on its way collects can't be changed: he would pay it twice. */
export function sumToPay(order: OrderFacts): number {
  const due = Math.max(0, rounded(agreedTotal(order) - paidBefore(order)))
  if (!isOnItsWay(order)) return due
  const rest = rounded(due - collectedFor(order))
  // Carriers collect whole hryvnias.
  return rest < 1 ? 0 : rest
}

/**
 * A payment beside a parcel for which seller and buyer have agreed on a sum: the order's own price may be meant, or a part
 * paid in advance, which is just what the parcel leaves out.
 */
function isOfOwnPrice(order: OrderFacts, amount: number): boolean {
  const due = dueOf(order)
  return (amount === due && !isOnItsWay(order)) || amount === rounded(due - collectedFor(order))
}

/** A sum that was typed for a whole parcel stands with its first order. Until it leaves, that can be for any order in it. */
export const typedFor = (store: Store, order: OrderFacts): OrderFacts =>
  (order.parcel?.category === 'created' && store.order.get(order.parcel_of ?? 0)) || order
/** How far the sum that was typed for the parcel lies below the price. */
export function leftOut(store: Store, asked: OrderFacts): number {
  const order = typedFor(store, asked)
  return Math.max(0, rounded(order.price - (agreedPrice(order) ?? order.price)))
}
/** What the parcel has left out can have been paid in advance: then it was no discount. */
export const isLeftOut = (store: Store, order: OrderFacts, amount: number): boolean =>
  amount > 0 && amount <= leftOut(store, order)
const hasLeft = (order: OrderFacts) => isOnItsWay(order) || order.parcel?.category === 'delivered'

/** What a payment of this sum finds owed beside all that is said to have come. */
function restFor(store: Store, order: OrderFacts, amount: number): number {
  const isOwed = agreedPrice(order) !== undefined && isOfOwnPrice(order, amount)
  return isOwed || (hasLeft(order) && isLeftOut(store, order, amount)) ? amount : sumToPay(order)
}

/**
 * The part that a payment takes the place of: what was said to have come is this money, whatever it amounts to. Only the
 * seller can call it a further one, unless it is just what was still owed.
 */
export function toldOf(store: Store, order: OrderFacts, amount: number, isFurther?: boolean): number {
  const [told, due] = [toldPart(order, amount), dueOf(order)]
  const isRest = due === 0 || amount === due || amount === restFor(store, order, amount)
  const isBeside = isRest || (hasReceipt(order, amount) && amount < told + due)
  return (isFurther ?? (amount !== told && isBeside)) ? 0 : told
}
/** Whoever has issued a receipt for the prepayment knew just what had come: another sum is another payment. */
const hasReceipt = (order: OrderFacts, amount: number) => (order.fiscal_prepay?.amount ?? 0) >= toldPart(order, amount)

/** Nobody is asked for money that they do not owe. */
export function checkAskable(order: OrderFacts, status = 409) {
  const { refusal } = owedFor(order)
  if (refusal) refuse(status, refusal)
}

/** What a payment of this sum finds owed to the seller himself. */
export function owedBefore(store: Store, order: OrderFacts, amount: number, isFurther?: boolean): number {
  if (isCanceledStatus(order.status)) return 0
  const told = toldOf(store, order, amount, isFurther)
  return rounded(told + restFor(store, order, rounded(amount - told)))
}

/** Why nobody but the seller can say what a payment of this sum is for, or whether it goes back. */
export function doubtAbout(store: Store, order: OrderFacts, amount: number): IncomingDoubt | undefined {
  if (isCanceledStatus(order.status)) return 'canceled'
  if (isRefused(order)) return 'refused'
  if (order.customer_return?.state === 'received') return 'returned'
  const isToCollect = isOnItsWay(order) && agreedTotal(order) > paidBefore(order)
  if (isToCollect && owedBefore(store, order, amount) === 0) return 'carrier'
  const [told, rest] = [toldPart(order, amount), restFor(store, order, amount)]
  // What is enough for all takes the place of the prepayment and of the rest alike.
  const isForAll = amount > Math.max(order.amount_total, told + rest)
  const isClear =
    told === 0 ||
    rest === 0 ||
    isForAll ||
    (hasReceipt(order, amount) && amount !== told) ||
    (amount === told) !== (amount === rest)
  return isClear ? undefined : 'noted'
}
