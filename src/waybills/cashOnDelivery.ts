import { formatUah, parseAmount, toHundredths } from '@/core/format'
import { isMarketplace } from '@/core/vocab/channels'
import { isCashOnDelivery } from '@/core/vocab/payments'

interface Prepaid {
  prepaid?: number | null
  fiscal_prepay?: { amount?: number | null } | null
  paid_to_carrier?: number | null
  overpaid?: number | null
}
interface PaymentMethod {
  payment_option_name?: string | null
}
interface PaidOrder extends Prepaid {
  payment_status?: string | null
  amount_total?: number | null
}

/** The part that has come in advance. Where no bank has told of it, its receipt does. */
export const prepaidPart = ({ prepaid, fiscal_prepay }: Prepaid): number =>
  Math.max(prepaid ?? 0, fiscal_prepay?.amount ?? 0)
/**
 * What has come for an order, in advance or by a carrier; of that, what pays it and what is too much; and what its price
 * lacks. Whether the buyer owes that, `owes` tells (`orders/owes.ts`).
 * Whoever paid everything at once shows in the status alone.
 */
export function moneyOf(order: PaidOrder) {
  const { payment_status, amount_total, paid_to_carrier, overpaid } = order
  const price = amount_total ?? 0
  const paid = payment_status === 'paid' ? price : toHundredths(prepaidPart(order) + (paid_to_carrier ?? 0))
  const tooMuch = overpaid ?? 0
  return { came: toHundredths(paid + tooMuch), paid, tooMuch, missing: Math.max(0, toHundredths(price - paid)) }
}
export const paidBefore = (order: PaidOrder): number => moneyOf(order).paid
export const isPaidInFull = (order: PaidOrder): boolean =>
  order.payment_status === 'paid' || (paidBefore(order) > 0 && paidBefore(order) >= (order.amount_total ?? 0))
/** What its price still lacks, also of what isn't sold after all. */
export const dueOf = (order: PaidOrder): number => moneyOf(order).missing
/** The same as a carrier collects it: in whole hryvnias. */
export const owedOnDelivery = (order: PaidOrder): number => Math.round(dueOf(order))
export const restText = (order: PaidOrder): string =>
  `Покупець уже сплатив ${formatUah(paidBefore(order), { unit: 'грн', digits: 'exact' })} — післяплата лише на залишок`

/** A typed sum in whole hryvnias; 0 for an empty field, null for a text that is no sum. */
export function readCollectedSum(text: string): number | null {
  if (!text.trim()) return 0
  const sum = parseAmount(text)
  return sum === null || sum < 0 ? null : Math.round(sum)
}

const shown = (sum: number) => formatUah(sum, { unit: 'грн', digits: 'exact' })
/** How the sum that the carrier is to collect differs from what the buyer owes; null where it doesn't. */
export function collectedGap(order: PaidOrder & PaymentMethod, sum: number | null): string | null {
  const owed = owedOnDelivery(order)
  if (sum === null || sum === owed) return null
  if (sum > 0) return `На ${shown(Math.abs(owed - sum))} ${sum < owed ? 'менше' : 'більше'}, ніж винен покупець`
  return isCashOnDelivery(order.payment_option_name)
    ? `Перевізник нічого не візьме: покупець лишиться винен ${shown(owed)}`
    : null
}
interface PricedOrder {
  marketplace: string
  fiscal?: { fiscal_code?: string | null } | null
}
/**
 * Whether the order costs another sum once this one is collected. A marketplace's order costs what that says, and what has a
 * receipt no less than what stands there.
 */
export function isPriceAgreed(order: PaidOrder & PricedOrder, sum: number): boolean {
  const owed = owedOnDelivery(order)
  if (sum === 0 || isMarketplace(order.marketplace)) return false
  return order.fiscal?.fiscal_code ? sum > owed : sum !== owed
}

/** The same in a waybill's form: what seller and buyer have agreed on, is theirs. */
export function collectedNote(order: PaidOrder & PaymentMethod & PricedOrder, sum: number | null) {
  const gap = collectedGap(order, sum)
  if (!gap || !sum) return gap
  if (isPriceAgreed(order, sum)) return `${gap}: замовлення коштуватиме ${shown(toHundredths(paidBefore(order) + sum))}`
  return sum < owedOnDelivery(order)
    ? `${gap}: решту він лишиться винен`
    : `${gap}: доплату внесіть новим замовленням, бо суму цього визначає маркетплейс`
}
