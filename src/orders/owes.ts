import { formatUah, toHundredths } from '@/core/format'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { isPaidInFull, moneyOf, owedOnDelivery } from '@/waybills/cashOnDelivery'
import { type OrderDetail, type OrderRecord, orderFacts } from './order'

/** What the buyer of an order still owes now. */
interface Owed {
  isPaid: boolean
  /** All that is still to come, whoever takes it. Nothing is, where nothing is sold after all. */
  sum: number
  /** What the seller may ask him for: what a parcel on its way takes, he would pay twice. */
  askable: number
  /** Why that is nothing, in words for seller and buyer. */
  refusal: string | null
  /** Why he may have paid all the same: whoever asks him, or sends a parcel that collects, reads this first. */
  doubt: string | null
  /** It should be here by now, and isn't credited: he was to pay in advance, or the carrier has brought less. */
  isDue: boolean
  /** The same, and nothing waits to be credited either. */
  isLate: boolean
}
type Order = Pick<OrderRecord, 'marketplace' | 'status' | 'delivery_status'> & Partial<OrderDetail>

export function owes(order: Order): Owed {
  const { isCanceled, isReturned, isRefused, isDelivered } = orderFacts(order)
  const { isCollected, collects, isAhead, doubt } = newParcel(order)
  const isPaid = isPaidInFull(order)
  // Of what was to be paid at the door, somebody says so where money is missing.
  const isBrought = isDelivered && order.payment_status !== 'unpaid' && (isCollected || !order.payment_option_name)
  const isSettled = isPaid || isCanceled || isReturned || isBrought
  const owed = isSettled ? 0 : moneyOf(order).missing
  const isOnItsWay = ['in_transit', 'arrived'].includes(order.delivery_status?.category ?? '')
  const askable = toHundredths(owed - (isOnItsWay ? (order.collected_on_delivery ?? collects) : 0))
  const refusals = [
    isCanceled && 'Замовлення скасовано: платити за ним не потрібно',
    isPaid && 'Замовлення вже оплачено',
    isReturned && 'Товар повернуто: платити за ним не потрібно',
    owed === 0 && 'За цим замовленням нічого платити',
    // Carriers collect whole hryvnias.
    askable < 1 && 'Посилка вже в дорозі: оплату візьме перевізник',
  ]
  const refusal = refusals.find((one) => one !== false) || null
  const isDue = !isSettled && !isRefused && (isAhead || Boolean(order.collected_short))
  return {
    isPaid,
    // Who has refused a parcel may pay to get it once more.
    sum: isRefused ? 0 : owed,
    askable: refusal ? 0 : askable,
    refusal,
    doubt: owed > 0 ? doubt : null,
    isDue,
    isLate: isDue && !doubt,
  }
}

/** Of who was to pay in advance. */
export function unpaidText(order: Parameters<typeof moneyOf>[0]): string {
  const { paid, missing } = moneyOf(order)
  return `Клієнт ще не ${paid > 0 ? `доплатив ${formatUah(missing, { digits: 'exact' })}` : 'оплатив'}`
}

const waitingText = (sum: number) =>
  `У «Звірці» є незараховані ${formatUah(sum, { digits: 'exact' })} за це замовлення. Спершу їх треба зарахувати.`

type Payment = Parameters<typeof moneyOf>[0] &
  Partial<Pick<OrderDetail, 'payment_option_name' | 'payment_kind' | 'status' | 'uncredited'>>
/** What a parcel that is made now does about the money, also where an earlier one has come back. */
export function newParcel(order: Payment) {
  const { payment_option_name: method, payment_kind, payment_status, status = '', uncredited = 0 } = order
  const isCollected = payment_kind === 'cod' || isCashOnDelivery(method)
  const isAhead = payment_status === 'unpaid' && !isCollected && !isCanceledStatus(status)
  return {
    isCollected,
    collects: isCollected ? owedOnDelivery(order) : 0,
    /** The buyer was to pay before, and that isn't credited. */
    isAhead,
    /** Nor does it wait to be: better not to send it. */
    isUnpaid: isAhead && !uncredited,
    /** He may have: what waits to be credited, no parcel should collect once more. */
    doubt: uncredited > 0 ? waitingText(uncredited) : null,
  }
}

/** What is told beside the price: another sum than that, or what is missing though the buyer has his goods. */
export function restToPay(order: OrderDetail): number {
  const { sum, isDue } = owes(order)
  const isToTell = moneyOf(order).paid > 0 || (isDue && orderFacts(order).isDelivered)
  return isToTell ? Math.round(sum) : 0
}
