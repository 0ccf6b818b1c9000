import { formatUah, orderNoLabel, parseAmount, toHundredths } from '@/core/format'
import { canDo } from '@/core/rights'
import type { JoinableOrder, OrderDetail } from '@/orders/order'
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
  /** The buyer's other orders that go in the same parcel. */
  joined?: readonly JoinableOrder[]
}
/** What stands in a waybill's form. */
export interface TypedSum extends SumReason {
  collected: string
}

const shown = (sum: number) => formatUah(sum, { unit: 'грн', digits: 'exact' })
const numbersOf = (orders: readonly JoinableOrder[]) => orders.map(orderNoLabel).join(', ')
const collectedFor = (orders: readonly JoinableOrder[]) => orders.reduce((sum, { collects }) => sum + collects, 0)
/** What a parcel of several orders collects. */
export const togetherText = (order: Parameters<typeof owedOnDelivery>[0], joined: readonly JoinableOrder[]) =>
  `Разом із ${numbersOf(joined)} посилка візьме ${shown(owedOnDelivery(order) + collectedFor(joined))}`
/** What stands beside the button that makes a waybill in one press: without it, each order gets a parcel of its own. */
export const otherOrdersText = ({ joinable }: Pick<OrderDetail, 'joinable'>): string | null =>
  joinable?.length
    ? `У покупця є ще замовлення. Посилка візьме й за ${numbersOf(joinable)}, якщо вписати туди її номер ТТН до друку наліпки.`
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

/** Those whose money is so much together. Each doubles the choices, and nobody sends a dozen in one parcel. */
function joinedBy(joinable: readonly JoinableOrder[], more: number) {
  let sets: JoinableOrder[][] = [[]]
  for (const one of joinable.slice(0, 10)) sets = sets.concat(sets.map((set) => [...set, one]))
  return sets.find((set) => set.length > 0 && collectedFor(set) === more)
}

/** What only the seller knows of the sum: the answers that he can give, none where one alone is possible, and his own. */
export function sumQuestion(order: OrderDetail, { collected, meaning }: TypedSum) {
  const sum = readCollectedSum(collected) ?? 0
  const owed = owedOnDelivery(order)
  const rest = owed - sum
  const { amount_total, is_prepaid_removable } = order
  const prepaid = prepaidPart(order)
  const isWhole = prepaid > 0 && owed > 0 && sum === Math.round(amount_total)
  const restMeans = isPriceAgreed(order, sum) ? 'Така ціна' : rest > 0 ? 'Решту ще винен' : 'Доплата'

  const options: (readonly [Meaning, string])[] = []
  if (canDo('order_status')) {
    if (sum > 0 && rest > 0 && mayNotePrepaid(order)) options.push(['paid', 'Решту вже сплачено'])
    if (isWhole && is_prepaid_removable) options.push(['gone', 'Передоплати не було'])
  }
  const joinable = rest < 0 ? (order.joinable ?? []) : []
  const joined = joinedBy(joinable, -rest)
  if (joined) options.push(['joined', `Це й за ${numbersOf(joined)}`])
  if (options.length > 0 || joinable.length > 0) options.push(['price', restMeans])

  const answer = options.some(([key]) => key === meaning) ? meaning : undefined
  return { rest, options, answer, restMeans, joined }
}

/** A sum that nobody can read would leave the parcel without its money, and one that nobody has explained the order. */
export function isSumClear(order: OrderDetail, typed: TypedSum): boolean {
  const { rest, options, answer } = sumQuestion(order, typed)
  return readCollectedSum(typed.collected) !== null && (options.length === 0 || isReasonClear(rest, answer, typed))
}

export const UNTOLD: SumReason = { meaning: undefined, paid: undefined, isRestTold: undefined }
/** Another sum is another question. */
export const typedAnew = (collected: string): TypedSum => ({ ...UNTOLD, joined: undefined, collected })
/** What an answer changes in the form. A parcel collects by itself for the orders that join it. */
export const answered = (order: OrderDetail, typed: TypedSum, reason: SumReason): Partial<TypedSum> =>
  reason.meaning === 'joined'
    ? { ...UNTOLD, joined: sumQuestion(order, typed).joined, collected: String(owedOnDelivery(order)) }
    : reason

/** What the form says of its sum; null where that is just what the buyer owes. */
export function sumNote(order: OrderDetail, typed: TypedSum): string | null {
  const sum = readCollectedSum(typed.collected)
  const { options, answer, rest, joined: meant } = sumQuestion(order, typed)
  if (options.length > 0 && answer !== 'price') {
    const gap = collectedGap(order, sum)
    const { joinable = [] } = order
    const way = rest < 0 && !meant && joinable.length > 0 && togetherText(order, joinable)
    return answer ? gap : `${gap}. Чому?${way ? ` ${way}` : ''}`
  }
  const { joined } = typed
  return joined ? togetherText(order, joined) : collectedNote(order, sum)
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
