import { isCashOnDelivery, paymentLabel } from '@/core/delivery'
import { parseAmount } from '@/core/format'

type PaidOrder = { payment_option_name?: string | null; amount_total?: number | null; prepaid?: number | null }

/**
 * Whether the carrier has to collect the money: by the common rule, or by the words that a form knows besides. Either
 * one is enough, since a parcel that leaves without its sum is paid by nobody.
 */
export function isPaidOnDelivery({ payment_option_name }: PaidOrder, formWords?: RegExp): boolean {
  const method = payment_option_name ?? ''
  return isCashOnDelivery(paymentLabel(method)) || Boolean(formWords?.test(method.toLowerCase()))
}

/** What the buyer still owes, in whole hryvnias. */
export const owedOnDelivery = ({ amount_total, prepaid }: PaidOrder): number =>
  Math.max(0, Math.round(amount_total ?? 0) - Math.round(prepaid ?? 0))

/** A typed sum in whole hryvnias; 0 for an empty field, null for a text that is no sum. */
export function readCollectedSum(text: string): number | null {
  if (!text.trim()) return 0
  const sum = parseAmount(text)
  return sum === null || sum < 0 ? null : Math.round(sum)
}
