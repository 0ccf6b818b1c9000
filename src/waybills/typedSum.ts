import { orderNoLabel } from '@/core/format'
import { canDo } from '@/core/rights'
import { PAYMENT_OPTIONS } from '@/core/vocab/payments'
import type { OrderDetail } from '@/orders/order'
import { newPrepayment, sendPrepaid, sendPrepaidGone } from '@/payments/orderMoneyData'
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
 * other orders go along (`joined`); or that is the `price`.
 */
type Meaning = 'paid' | 'gone' | 'joined' | 'price'
/** What stands in a waybill's form. */
export interface TypedSum {
  collected: string
  meaning?: Meaning
}

const otherNumbers = ({ joinable = [] }: OrderDetail) => joinable.map(orderNoLabel).join(', ')

/** What only the seller knows of the sum: the answers that he can give, none where one alone is possible, and his own. */
export function sumQuestion(order: OrderDetail, { collected, meaning }: TypedSum) {
  const sum = readCollectedSum(collected) ?? 0
  const owed = owedOnDelivery(order)
  const rest = owed - sum
  const { amount_total, is_prepaid_removable, payment_option_name, uncredited = 0 } = order
  const prepaid = prepaidPart(order)
  const isWhole = prepaid > 0 && owed > 0 && sum === Math.round(amount_total)

  const options: (readonly [Meaning, string])[] = []
  if (canDo('order_status')) {
    if (sum > 0 && rest > 0 && mayNotePrepaid(order)) options.push(['paid', 'Решту вже сплачено'])
    if (isWhole && is_prepaid_removable) options.push(['gone', 'Передоплати не було'])
  }
  if (rest < 0 && order.joinable?.length) options.push(['joined', `Це й за ${otherNumbers(order)}`])
  if (options.length > 0)
    options.push(['price', isPriceAgreed(order, sum) ? 'Така ціна' : rest > 0 ? 'Решту винен' : 'Доплата'])

  const isPartPaid = payment_option_name === PAYMENT_OPTIONS.part && prepaid === 0
  const likely: Meaning | undefined = isPartPaid || Math.round(uncredited) === rest ? 'paid' : undefined
  const answer = [meaning, likely].find((one) => options.some(([key]) => key === one))
  return { rest, options, answer }
}

/** A sum that nobody can read would leave the parcel without its money, and one that nobody has explained the order. */
export function isSumClear(order: OrderDetail, typed: TypedSum): boolean {
  const { options, answer } = sumQuestion(order, typed)
  return readCollectedSum(typed.collected) !== null && (options.length === 0 || answer !== undefined)
}

/** What that changes in the form. A parcel collects by itself for the orders that join it. */
export const answered = (order: OrderDetail, meaning: Meaning): Partial<TypedSum> =>
  meaning === 'joined' ? { collected: String(owedOnDelivery(order)), meaning } : { meaning }

/** What the form says of its sum; null where that is just what the buyer owes. */
export function sumNote(order: OrderDetail, typed: TypedSum): string | null {
  const sum = readCollectedSum(typed.collected)
  const { options, answer } = sumQuestion(order, typed)
  if (options.length > 0 && answer !== 'price') return `${collectedGap(order, sum)}${answer ? '' : '. Чому?'}`
  const isJoined = sum === owedOnDelivery(order) && typed.meaning === 'joined'
  return isJoined
    ? `Посилка візьме й за ${otherNumbers(order)}, якщо вписати туди її номер ТТН до друку наліпки`
    : collectedNote(order, sum)
}

/** Notes what he has said of the buyer's money, and tells whether that was something. For whoever has the order's waybill. */
export async function noteAnswer(order: OrderDetail, typed: TypedSum): Promise<boolean> {
  const { rest, answer } = sumQuestion(order, typed)
  if (answer === 'paid') await sendPrepaid(order, rest, newPrepayment())
  if (answer === 'gone') await sendPrepaidGone(order)
  return answer === 'paid' || answer === 'gone'
}
