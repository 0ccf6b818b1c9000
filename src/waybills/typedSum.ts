import { formatUah, orderNoLabel, parseAmount, toHundredths } from '@/core/format'
import { canDo } from '@/core/rights'
import { PAYMENT_OPTIONS } from '@/core/vocab/payments'
import type { OrderDetail } from '@/orders/order'
import { sendPrepaid, sendPrepaidGone } from '@/payments/orderMoneyData'
import { mayNotePrepaid } from '@/payments/prepayment'
import {
  collectedGap,
  collectedNote,
  isPriceAgreed,
  owedOnDelivery,
  prepaidPart,
  readCollectedSum,
} from './cashOnDelivery'

/**
 * Why a carrier is to collect another sum than the buyer owes: he has `paid` the rest, or never the prepayment (`gone`);
 * other orders go along (`joined`); or that is the `price`. Afterwards he may also say that the order costs the `whole` of
 * what it did.
 */
export type Meaning = 'paid' | 'gone' | 'joined' | 'price' | 'whole'
/** What only the seller knows of a sum. */
export interface SumReason {
  meaning?: Meaning
  /** How much of the rest has been paid; all of it where nothing is typed. */
  paid?: string
  /** And what is missing beside that is the price, or stays owed. */
  isRestTold?: boolean
}
/** What stands in a waybill's form. */
export interface TypedSum extends SumReason {
  collected: string
}

const shown = (sum: number) => formatUah(sum, { unit: 'грн', digits: 'exact' })
const otherNumbers = ({ joinable = [] }: OrderDetail) => joinable.map(orderNoLabel).join(', ')
/** How the buyer's other orders go in the same parcel; null where he has none. */
export const joinableNote = (order: OrderDetail): string | null =>
  order.joinable?.length
    ? `Посилка візьме й за ${otherNumbers(order)}, якщо вписати туди її номер ТТН до друку наліпки`
    : null

/** What has been paid of what a sum lacks, and what is missing beside that; null for a text that is no such part. */
export function readPaid(rest: number, { paid = '' }: SumReason): { paid: number; missing: number } | null {
  const sum = paid.trim() ? parseAmount(paid) : rest
  return sum !== null && sum > 0 && sum <= rest ? { paid: sum, missing: toHundredths(rest - sum) } : null
}
/** Nothing of it is left unsaid. */
export function isReasonClear(rest: number, answer: Meaning | undefined, reason: SumReason): boolean {
  if (answer !== 'paid') return answer !== undefined
  const part = readPaid(rest, reason)
  return part !== null && (part.missing === 0 || reason.isRestTold === true)
}

/** What only the seller knows of the sum: the answers that he can give, none where one alone is possible, and his own. */
export function sumQuestion(order: OrderDetail, { collected, meaning }: TypedSum) {
  const sum = readCollectedSum(collected) ?? 0
  const owed = owedOnDelivery(order)
  const rest = owed - sum
  const { amount_total, is_prepaid_removable, payment_option_name, uncredited = 0 } = order
  const prepaid = prepaidPart(order)
  const isWhole = prepaid > 0 && owed > 0 && sum === Math.round(amount_total)
  const restMeans = isPriceAgreed(order, sum) ? 'Така ціна' : rest > 0 ? 'Решту ще винен' : 'Доплата'

  const options: (readonly [Meaning, string])[] = []
  if (canDo('order_status')) {
    if (sum > 0 && rest > 0 && mayNotePrepaid(order)) options.push(['paid', 'Решту вже сплачено'])
    if (isWhole && is_prepaid_removable) options.push(['gone', 'Передоплати не було'])
  }
  if (rest < 0 && order.joinable?.length) options.push(['joined', `Це й за ${otherNumbers(order)}`])
  if (options.length > 0) options.push(['price', restMeans])

  const isPartPaid = payment_option_name === PAYMENT_OPTIONS.part && prepaid === 0
  const likely: Meaning | undefined = isPartPaid || Math.round(uncredited) === rest ? 'paid' : undefined
  const answer = [meaning, likely].find((one) => options.some(([key]) => key === one))
  return { rest, options, answer, restMeans }
}

/** A sum that nobody can read would leave the parcel without its money, and one that nobody has explained the order. */
export function isSumClear(order: OrderDetail, typed: TypedSum): boolean {
  const { rest, options, answer } = sumQuestion(order, typed)
  return readCollectedSum(typed.collected) !== null && (options.length === 0 || isReasonClear(rest, answer, typed))
}

export const UNTOLD: SumReason = { meaning: undefined, paid: undefined, isRestTold: undefined }
/** Another sum is another question. */
export const typedAnew = (collected: string): TypedSum => ({ ...UNTOLD, collected })
/** What an answer changes in the form. A parcel collects by itself for the orders that join it. */
export const answered = (order: OrderDetail, reason: SumReason): Partial<TypedSum> =>
  reason.meaning === 'joined' ? { ...reason, collected: String(owedOnDelivery(order)) } : reason

/** What the form says of its sum; null where that is just what the buyer owes. */
export function sumNote(order: OrderDetail, typed: TypedSum): string | null {
  const sum = readCollectedSum(typed.collected)
  const { options, answer } = sumQuestion(order, typed)
  if (options.length > 0 && answer !== 'price') return `${collectedGap(order, sum)}${answer ? '' : '. Чому?'}`
  const isJoined = sum === owedOnDelivery(order) && typed.meaning === 'joined'
  return isJoined ? joinableNote(order) : collectedNote(order, sum)
}
/** What is asked once a part has been paid of what the sum lacks. */
export const restNote = (missing: number) => `Ще на ${shown(missing)} менше. Чому?`

/**
 * Notes what he has said of the buyer's money, and tells what is left to say of the sum; null where that was nothing. For
 * whoever has the order's waybill.
 */
export async function noteAnswer(order: OrderDetail, typed: TypedSum, key: string): Promise<SumReason | null> {
  const { rest, answer } = sumQuestion(order, typed)
  const part = answer === 'paid' && readPaid(rest, typed)
  if (part) await sendPrepaid(order, part.paid, key)
  else if (answer === 'gone') await sendPrepaidGone(order)
  else return null
  return { ...UNTOLD, meaning: part && part.missing > 0 ? 'price' : undefined }
}
