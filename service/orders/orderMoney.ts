import { paymentKind } from '@/core/vocab/payments'
import type { FiscalReceiptRecord } from '@/orders/order'
import { rounded, sumOf } from '../core/money'
import type { OfParcel } from './orderParcels'

// An order's money is a list of what has come. What is paid, owed or too much follows from it and from the price: nothing of
// that is kept by itself.

/** Money that has come for an order, or that somebody says has come. */
export interface MoneyFacts {
  /**
   * Who has seen it: a `bank`, the acquirer of a `card`, the `carrier` who has collected it, or the `channel` where the buyer
   * has ordered. Else it is only said, until one of these tells of it: the seller has `typed` it as prepaid or `marked` the
   * order as paid, or the `receipt` of a prepayment takes more than is known.
   */
  by: 'bank' | 'card' | 'carrier' | 'channel' | 'typed' | 'marked' | 'receipt'
  sum: number
  at: string
  /** The bank's transaction, the card's invoice or the carrier's parcel. */
  of?: string | number
}
export type Money = readonly MoneyFacts[]

/** What an order says of its payment. */
export interface OfMoney {
  amount_total: number
  payment_option_name: string
  /** All that has come for it, the oldest first. */
  money: Money
  /** Its channel or the seller has said that the buyer is yet to pay; of cash on delivery its parcel tells. */
  is_payment_awaited: boolean
  fiscal_prepay: FiscalReceiptRecord | null
  // What follows from these, for everybody who reads an order.
  payment_status: 'paid' | 'unpaid' | ''
  /** Paid, and not to the marketplace. */
  payment_reconciled: boolean
  /** What has come before the payment that has made up the price, or has to make it up yet. */
  prepaid: number
  paid_to_carrier?: number
}
type WithMoney = Pick<OfMoney, 'money'>
type Priced = Pick<OfMoney, 'money' | 'amount_total'>
/** Whether its money is awaited depends on where its goods are. */
type Paid = OfMoney & Pick<OfParcel, 'parcel' | 'customer_return'> & { date_modified: string }

type Payer = MoneyFacts['by']
export const isBy =
  (...payers: Payer[]) =>
  ({ by }: MoneyFacts) =>
    payers.includes(by)
const total = (money: Money) => sumOf(money, ({ sum }) => sum)

/** What has come by these; by all of them where none is named. */
export const cameBy = ({ money }: WithMoney, ...payers: Payer[]) =>
  total(payers.length > 0 ? money.filter(isBy(...payers)) : money)
/** What is said to have come in advance, and no bank has told of. A payment of just one such sum means that one. */
function toldAs({ money }: WithMoney, amount: number): Money {
  const told = money.filter(isBy('typed', 'receipt'))
  const same = told.find(({ sum }) => sum === amount)
  return same ? [same] : told
}
export const toldPart = (order: WithMoney, amount: number) => total(toldAs(order, amount))

/**
 * The payment that has made up the price, but for kopecks, parts the list: what came before it were parts in advance, what
 * comes after it is too much.
 */
function parted({ money, amount_total }: Priced) {
  const place = money.findIndex((_, at) => rounded(amount_total - total(money.slice(0, at + 1))) < 1)
  return place < 0 ? { before: money } : { before: money.slice(0, place), last: money[place] }
}

/** A payment by bank that had come before the one that has made up the price. */
export const isInAdvance = (order: Priced, transfer: string): boolean =>
  parted(order).before.some(({ by, of }) => by === 'bank' && of === transfer)

function toldByReceipt({ money, fiscal_prepay, payment_status, date_modified: at }: Paid): Money {
  // Where the rest has come as well, it was no mistake.
  if (!fiscal_prepay?.amount && payment_status === 'paid')
    return money.map((one) => (one.by === 'receipt' ? { ...one, by: 'typed' } : one))
  if (!fiscal_prepay?.amount) return money.filter((one) => one.by !== 'receipt')
  const untold = rounded(fiscal_prepay.amount - total(money))
  return untold > 0 ? [...money, { by: 'receipt', sum: untold, at }] : money
}
/** A prepayment's receipt takes what has come: what nobody else tells of it, it does, until it is returned. */
export const withReceipt = <Order extends Paid>(order: Order): Order => ({ ...order, money: toldByReceipt(order) })
/** The order with what follows from its list for everybody who reads it. */
export function withPayment<Order extends Paid>(order: Order): Order {
  const { before, last } = parted(order)
  const prepaid = total(before.filter((one) => one.by !== 'carrier'))
  // A receipt that came after the carrier's money tells of the same.
  const inAdvance = Math.max(prepaid, order.fiscal_prepay?.amount ?? 0)
  return {
    ...order,
    payment_status: last ? 'paid' : unpaidStatus(order),
    payment_reconciled: last !== undefined && last.by !== 'channel',
    prepaid,
    paid_to_carrier: Math.max(0, rounded(total(before) - inAdvance)) || undefined,
  }
}

/**
 * Nobody waits for money that the carrier will collect, only for what he has not, while the buyer keeps the goods. A transfer
 * to the seller's own account comes after the order, if it comes.
 */
function unpaidStatus(order: Paid): OfMoney['payment_status'] {
  const { payment_option_name, parcel, customer_return, is_payment_awaited } = order
  const isKept = parcel?.category === 'delivered' && customer_return?.state !== 'received'
  const kind = paymentKind(payment_option_name)
  return (kind === 'cod' ? isKept : is_payment_awaited || kind === 'invoice') ? 'unpaid' : ''
}

/** What is more than the order costs, and so the buyer's. What a marketplace has taken too much, it gives back itself. */
export const overpaidFor = (order: Priced): number | undefined => {
  const tooMuch = Math.min(cameBy(order) - order.amount_total, cameBy(order) - cameBy(order, 'channel'))
  return tooMuch >= 1 ? rounded(tooMuch) : undefined
}

// What becomes of the list ------------------------------------------------------------------------------------------------

const isSaid = isBy('typed', 'marked', 'receipt')

/** The list with so much less of what was only said to have come. */
export const lessSaid = (money: Money, sum: number) => lessMoney(money, sum, isSaid)
/** The list with so much less; the newest gives way first. */
export function lessMoney(money: Money, sum: number, isMeant = (_: MoneyFacts) => true): Money {
  let left = Math.max(0, sum)
  return money
    .toReversed()
    .flatMap((one) => {
      if (left <= 0 || !isMeant(one)) return one
      const less = Math.min(one.sum, left)
      left = rounded(left - less)
      return less < one.sum ? { ...one, sum: rounded(one.sum - less) } : []
    })
    .toReversed()
}
/** Money that somebody has seen. As far as it is more than the order needs, it is what was said to have come. */
export function withSeen({ money, amount_total }: Priced, seen: MoneyFacts): Money {
  const known = lessSaid(money, rounded(total(money) + seen.sum - amount_total))
  const isMark = isBy('marked')
  return [...known.filter((one) => !isMark(one)), seen, ...known.filter(isMark)]
}
/** Without the prepayment that was said to have come, and that a payment of this sum is. */
export function withoutTold(order: Priced, amount: number): Money {
  const told = toldAs(order, amount)
  return order.money.filter((one) => !told.includes(one))
}

/** «Оплачено» is taken off: what had come in advance stays. */
export const withoutRest = (order: Priced): Money => parted(order).before.filter((one) => one.by !== 'marked')
/** Of what has come in advance, what a bank has told of. */
export const bankedBefore = (order: Priced): number => total(parted(order).before.filter(isBy('bank')))
/**
 * What was said to have come in advance has not: what a carrier has collected stays, and what has made up the price since.
 * A bank's money goes only where that is all.
 */
export function withoutAdvance(order: Priced): Money {
  const advance = parted(order).before.filter(({ by }) => by !== 'carrier')
  const untold = advance.filter(({ by }) => by !== 'bank')
  const gone = untold.length > 0 ? untold : advance
  return order.money.filter((one) => !gone.includes(one))
}

/** How an order that comes tells of its payment. */
interface ToldPayment {
  amount_total: number
  payment_status?: OfMoney['payment_status']
  payment_reconciled?: boolean
  prepaid?: number
}
export function moneyTold(order: ToldPayment, at: string): Money {
  const { amount_total, payment_status, payment_reconciled, prepaid = 0 } = order
  const parts: Money = prepaid > 0 ? [{ by: 'typed', sum: prepaid, at }] : []
  const rest = Math.max(0, rounded(amount_total - prepaid))
  return payment_status === 'paid'
    ? [...parts, { by: payment_reconciled ? 'marked' : 'channel', sum: rest, at }]
    : parts
}
