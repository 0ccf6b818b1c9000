import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import type { IncomingDoubt } from '@/shops/incomings'
import { dueOf } from '@/waybills/cashOnDelivery'
import { rounded } from '../core/money'
import { refuse } from '../core/refusal'
import { isRefused } from '../orders/orderEconomics'
import type { OrderFacts } from '../orders/orderFacts'
import { toldPart } from '../orders/orderMoney'
import { collectedFor } from '../orders/orderPrice'
import { owedFor } from '../orders/orderState'

const isOnItsWay = ({ parcel }: OrderFacts) => ['in_transit', 'arrived'].includes(parcel?.category ?? '')

/** What the buyer may still pay to the seller. What a parcel on its way collects can't be changed: he would pay it twice. */
export function sumToPay(order: OrderFacts): number {
  const due = dueOf(order)
  if (!isOnItsWay(order)) return due
  const rest = rounded(due - collectedFor(order))
  // Carriers collect whole hryvnias.
  return rest < 1 ? 0 : rest
}

/**
 * The part that a payment takes the place of: what was said to have come is this money, whatever it amounts to. Only the
 * seller can call it a further one, unless it is just what was still owed.
 */
export function toldOf(order: OrderFacts, amount: number, isFurther?: boolean): number {
  const [told, due] = [toldPart(order, amount), dueOf(order)]
  const isRest = due === 0 || amount === due || amount === sumToPay(order)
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
export function owedBefore(order: OrderFacts, amount: number, isFurther?: boolean): number {
  if (isCanceledStatus(order.status)) return 0
  const told = toldOf(order, amount, isFurther)
  return rounded(told + sumToPay(order))
}

/** Why nobody but the seller can say what a payment of this sum is for, or whether it goes back. */
export function doubtAbout(order: OrderFacts, amount: number): IncomingDoubt | undefined {
  if (isCanceledStatus(order.status)) return 'canceled'
  if (isRefused(order)) return 'refused'
  if (order.customer_return?.state === 'received') return 'returned'
  const isToCollect = isOnItsWay(order) && dueOf(order) > 0
  if (isToCollect && owedBefore(order, amount) === 0) return 'carrier'
  const [told, rest] = [toldPart(order, amount), sumToPay(order)]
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
