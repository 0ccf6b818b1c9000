import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import type { Store } from '../core/facts'
import { rounded, sumOf } from '../core/money'
import { rememberingLast } from '../core/remembered'
import { groupBy } from '../finance/sums'
import { isRefused, isSale } from '../orders/orderEconomics'
import type { OrderFacts } from '../orders/orderFacts'
import { isBy, overpaidFor } from '../orders/orderMoney'
import type { BankIncomingFacts } from '../shops/bankFacts'
import { isAccountOf } from '../shops/shopFacts'
import type { InvoiceFacts } from './invoiceFacts'

// What a transfer is for, what it has paid and what of it is free. Nothing of that is kept with it: an order's money names
// the transfers that it has come by, and all else follows.

/** An order among whose money a transfer is. */
export interface PaidOrder {
  order: OrderFacts
  sum: number
  /** So much of that the order doesn't need. */
  surplus: number
}
export interface TransferUse {
  paid: readonly PaidOrder[]
  /** What is among no order's money. */
  left: number
  /** So much of that its buyer has back. */
  back: number
  /** The invoice without an order that gets what is left, and what that still needed when this came. */
  invoice?: { invoice: InvoiceFacts; needed: number }
  /** What the seller may credit to an order. */
  free: number
}

/** By transfer, the orders whose money names it, and how much of it each has. */
const sumsPaid = rememberingLast((store: Store) => {
  const paid = new Map<unknown, Map<OrderFacts, number>>()
  for (const order of store.order.all())
    for (const { by, of, sum } of order.money) {
      if (by !== 'bank') continue
      const sums = paid.get(of) ?? new Map<OrderFacts, number>()
      paid.set(of, sums.set(order, rounded((sums.get(order) ?? 0) + sum)))
    }
  return paid
})
const leftBeside = ({ amount }: BankIncomingFacts, paid: ReadonlyMap<OrderFacts, number> | undefined) =>
  paid ? rounded(amount - sumOf([...paid.values()], (sum) => sum)) : amount
/** What is too much came last. */
function surplusOf(order: OrderFacts, transfer: string): number {
  const { money, status, payment_status } = order
  // What was prepaid for a refused parcel, sellers may keep for its way.
  const isKept = isRefused(order) && !isCanceledStatus(status) && payment_status !== 'paid'
  if (!isSale(order) && !isKept) return Number.POSITIVE_INFINITY
  const later = money.slice(money.findLastIndex(({ of }) => of === transfer) + 1).filter(isBy('bank'))
  return Math.max(0, rounded((overpaidFor(order) ?? 0) - sumOf(later, ({ sum }) => sum)))
}
const backOf = ({ given_back, given_back_sum }: BankIncomingFacts, left: number) =>
  given_back ? Math.min(left, given_back_sum ?? left) : 0
const leftOf = (store: Store, transfer: BankIncomingFacts) => leftBeside(transfer, sumsPaid(store).get(transfer.id))

export const isBefore = (one: BankIncomingFacts, other: BankIncomingFacts) =>
  one.at < other.at || (one.at === other.at && one.id < other.id)

/** The firm's invoice without an order that a transfer names. */
export function invoiceNamed(store: Store, { comment, shop_id }: Pick<BankIncomingFacts, 'comment' | 'shop_id'>) {
  const [number] = /INV-\d+/i.exec(comment) ?? []
  const isMeant = ({ provider, is_canceled, shop_id: payee }: InvoiceFacts) =>
    provider === 'b2b' && !is_canceled && isAccountOf(store, shop_id, payee)
  return number ? store.invoice.where('number', number.toUpperCase()).find(isMeant) : undefined
}
const transfersByInvoice = rememberingLast((store: Store) =>
  groupBy(store.bankIncoming.all(), (one) => invoiceNamed(store, one)?.id),
)
/** What has come for such an invoice. */
export const receivedOn = (store: Store, { id }: InvoiceFacts, until?: BankIncomingFacts): number =>
  sumOf(
    transfersByInvoice(store)
      .get(id)
      ?.filter((one) => !until || isBefore(one, until)) ?? [],
    (one) => leftOf(store, one),
  )

export function transferUse(store: Store, transfer: BankIncomingFacts): TransferUse {
  const sums = sumsPaid(store).get(transfer.id)
  const paid = [...(sums ?? [])].map(([order, sum]) => {
    return { order, sum, surplus: Math.min(sum, surplusOf(order, transfer.id)) }
  })
  const left = leftBeside(transfer, sums)
  const invoice = invoiceNamed(store, transfer)
  const needed = invoice ? Math.max(0, rounded(invoice.amount - receivedOn(store, invoice, transfer))) : 0
  // As long as an invoice lacks a part, the seller may say that this was for something else.
  const kept = transfer.dropper_order ? left : invoice?.paid_at ? Math.min(left, needed) : 0
  return {
    paid,
    left,
    back: backOf(transfer, left),
    invoice: invoice && { invoice, needed },
    free: rounded(left - kept + sumOf(paid, ({ surplus }) => surplus)),
  }
}

/** Of each transfer as much as nobody has said anything of yet: at most its text tells whose it is. */
export function openParts(store: Store, transfers: readonly BankIncomingFacts[]): BankIncomingFacts[] {
  const paid = sumsPaid(store)
  return transfers.flatMap((one) => {
    const left = leftBeside(one, paid.get(one.id))
    const amount = rounded(left - backOf(one, left))
    const isTold = one.dropper_order || invoiceNamed(store, one)
    return amount > 0 && !isTold ? { ...one, amount } : []
  })
}
