import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import type { Store } from '../core/facts'
import { rounded, sumOf } from '../core/money'
import { rememberingLast } from '../core/remembered'
import { isRefused, isSale } from '../orders/orderEconomics'
import type { OrderFacts } from '../orders/orderFacts'
import { isBy, overpaidFor } from '../orders/orderMoney'
import type { BankIncomingFacts } from '../shops/bankFacts'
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
  /** The invoice without an order that gets what is left, and what that still needed when this came. */
  invoice?: { invoice: InvoiceFacts; needed: number }
  /** What the seller may credit to an order. */
  free: number
  /** What nobody has said anything of yet: at most its text tells whose it is. */
  open: number
}

const byBank = isBy('bank')
/** By transfer, the orders whose money names it. */
const ordersPaid = rememberingLast((store: Store) => {
  const orders = new Map<unknown, Set<number>>()
  for (const { id, money } of store.order.all())
    for (const { of } of money.filter(byBank)) orders.set(of, (orders.get(of) ?? new Set()).add(id))
  return orders
})

function paidWith(store: Store, transfer: string): PaidOrder[] {
  return [...(ordersPaid(store).get(transfer) ?? [])].flatMap((id) => {
    const order = store.order.get(id)
    const sum = sumOf(order?.money.filter(({ of }) => of === transfer) ?? [], (one) => one.sum)
    return order ? { order, sum, surplus: Math.min(sum, surplusOf(order, transfer)) } : []
  })
}
/** What is too much came last. */
function surplusOf(order: OrderFacts, transfer: string): number {
  const { money, status, payment_status } = order
  // What was prepaid for a refused parcel, sellers may keep for its way.
  const isKept = isRefused(order) && !isCanceledStatus(status) && payment_status !== 'paid'
  if (!isSale(order) && !isKept) return Number.POSITIVE_INFINITY
  const later = money.slice(money.findLastIndex(({ of }) => of === transfer) + 1).filter(byBank)
  return Math.max(0, rounded((overpaidFor(order) ?? 0) - sumOf(later, ({ sum }) => sum)))
}
const leftOf = (store: Store, { id, amount }: BankIncomingFacts) =>
  rounded(amount - sumOf(paidWith(store, id), ({ sum }) => sum))

export const isBefore = (one: BankIncomingFacts, other: BankIncomingFacts) =>
  one.at < other.at || (one.at === other.at && one.id < other.id)
/** What has come for an invoice without an order, by transfers that name it. */
export const receivedOn = (store: Store, { id }: InvoiceFacts, until?: BankIncomingFacts): number =>
  sumOf(
    store.bankIncoming.where('invoice', id).filter((one) => !until || isBefore(one, until)),
    (one) => leftOf(store, one),
  )

export function transferUse(store: Store, transfer: BankIncomingFacts): TransferUse {
  const paid = paidWith(store, transfer.id)
  const left = leftOf(store, transfer)
  const named = store.invoice.get(transfer.invoice ?? 0)
  const invoice = named && !named.is_canceled ? named : undefined
  const needed = invoice ? Math.max(0, rounded(invoice.amount - receivedOn(store, invoice, transfer))) : 0
  // As long as an invoice lacks a part, the seller may say that this was for something else.
  const kept = transfer.dropper_order ? left : invoice?.paid_at ? Math.min(left, needed) : 0
  return {
    paid,
    left,
    invoice: invoice && { invoice, needed },
    free: rounded(left - kept + sumOf(paid, ({ surplus }) => surplus)),
    open: invoice || transfer.dropper_order || transfer.given_back ? 0 : left,
  }
}
