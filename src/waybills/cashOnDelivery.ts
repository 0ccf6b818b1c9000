import { formatUah, parseAmount } from '@/core/format'
import { isCashOnDelivery, paymentLabel } from '@/core/vocab/delivery'

interface PaidOrder {
  payment_option_name?: string | null
  payment_status?: string | null
  amount_total?: number | null
  prepaid?: number | null
}

/**
 * Whether the carrier has to collect the money: by the common rule, or by the words that a form knows besides. Either
 * one is enough, since a parcel that leaves without its sum is paid by nobody.
 */
export function isPaidOnDelivery({ payment_option_name }: PaidOrder, formWords?: RegExp): boolean {
  const method = payment_option_name ?? ''
  return isCashOnDelivery(paymentLabel(method)) || Boolean(formWords?.test(method.toLowerCase()))
}

/** What has come before the parcel leaves. Whoever paid everything at once shows in the status alone. */
export const paidBefore = ({ payment_status, amount_total, prepaid }: PaidOrder): number =>
  (payment_status === 'paid' ? amount_total : prepaid) ?? 0
export const isPaidInFull = (order: PaidOrder): boolean =>
  order.payment_status === 'paid' || (paidBefore(order) > 0 && paidBefore(order) >= (order.amount_total ?? 0))
/** What the buyer still owes, in whole hryvnias. */
export const owedOnDelivery = (order: PaidOrder): number =>
  Math.max(0, Math.round(order.amount_total ?? 0) - Math.round(paidBefore(order)))
export const restText = (order: PaidOrder): string =>
  `Покупець уже сплатив ${formatUah(paidBefore(order), { unit: 'грн', digits: 'exact' })} — післяплата лише на залишок`

/** A typed sum in whole hryvnias; 0 for an empty field, null for a text that is no sum. */
export function readCollectedSum(text: string): number | null {
  if (!text.trim()) return 0
  const sum = parseAmount(text)
  return sum === null || sum < 0 ? null : Math.round(sum)
}
