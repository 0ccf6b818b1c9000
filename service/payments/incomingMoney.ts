import type { BankProvider } from '@/shops/incomings'
import { dueOf } from '@/waybills/cashOnDelivery'
import { emit, on } from '../core/events'
import type { Store } from '../core/facts'
import { rounded, sumOf } from '../core/money'
import { isSale } from '../orders/orderEconomics'
import { type OrderFacts, receiveMoney, receiveRest } from '../orders/orderFacts'
import { cameBy, toldPart, withoutAdvance, withoutRest, withoutTold } from '../orders/orderMoney'
import { collectedFor } from '../orders/orderPrice'
import {
  type BankIncomingFacts,
  credit,
  creditMarked,
  doubtOf,
  dropperOrderToldBy,
  isInSeveralShops,
  keepMoney,
  openFor,
  ordersListed,
  ordersToldBy,
  uncreditedOf,
} from '../shops/bankFacts'
import { doubtAbout, owedBefore, toldOf } from './askable'
import { b2bInvoiceOf, type InvoiceFacts, isForAll, isPayable, isStillOwed, payInvoice } from './invoiceFacts'
import { invoiceNamed, openParts, receivedOn, transferUse } from './transferUse'

interface Payment {
  amount: number
  /** `hand`: the seller says so. */
  way: 'card' | 'transfer' | 'hand'
  invoice?: InvoiceFacts
  order?: OrderFacts
}
declare module '../core/events' {
  interface Events {
    'payment.received': Payment
    /** A transfer that pays nothing in full; `named` are the orders that its purpose may mean. */
    'transfer.unmatched': { incoming: string; named: readonly OrderFacts[] }
    /** After all else has heard of it: the statement tells what is left to do. */
    'transfer.received': { incoming: string }
  }
}

/** A firm has paid its invoice with this sum. Where that was for all goods, it owes nothing more, though the price stays. */
function paidByFirm(store: Store, order: OrderFacts, amount: number, at: string): OrderFacts {
  const invoice = b2bInvoiceOf(store, order)
  if (invoice?.amount !== amount || order.payment_status === 'paid') return order
  payInvoice(store, invoice, at)
  return isForAll(invoice, order) ? receiveRest(store, order, 'marked', at) : order
}

const SEEN_BY = { card: 'card', transfer: 'bank', hand: 'marked' } as const

/** Money has come for an invoice or an order, whoever reports it. */
export function receivePayment(store: Store, payment: Payment, at: string) {
  const { amount, way } = payment
  const invoice = payment.invoice && payInvoice(store, payment.invoice, at)
  const owed = payment.order ?? (invoice?.order ? store.order.get(invoice.order) : undefined)
  const isOwed = owed && owed.payment_status !== 'paid'
  // Who says himself that it is paid, means what was still to come.
  const sum = isOwed && way === 'hand' ? Math.min(amount, dueOf(owed)) : amount
  const seen = { by: SEEN_BY[way], sum, of: invoice?.id }
  const order = isOwed ? paidByFirm(store, receiveMoney(store, owed, seen, at), amount, at) : owed
  emit(store, 'payment.received', { ...payment, invoice, order }, at)
  if (order && way === 'hand') creditMarked(store, openFor(store, order), at)
}

/** The buyer has taken his parcel, and paid the carrier what that collects. What is missing stays owed. */
export function receiveCollected(store: Store, order: OrderFacts, at: string): OrderFacts {
  const sum = collectedFor(order)
  return sum > 0 ? receiveMoney(store, order, { by: 'carrier', sum, of: order.ttn }, at) : order
}

export const invoiceFollowsOrder = on('order.paid', ({ store, order, at }) => {
  const invoice = b2bInvoiceOf(store, order)
  if (invoice && !invoice.is_canceled && isStillOwed(invoice, order)) payInvoice(store, invoice, at)
})

export interface BankTransfer {
  shop_id: number
  provider: BankProvider
  amount: number
  payer: string
  purpose: string
}

const isOwed = (store: Store, invoice: InvoiceFacts | undefined, amount: number, at: string) =>
  invoice?.amount === amount && isPayable(store, invoice, at)

/**
 * A transfer pays its order, or a part of it. What is missing stays owed; what is too much is the buyer's. `isFurther`: the
 * seller says that it has come beside the prepayment that he has noted, and is not that one.
 */
export function creditTransfer(
  store: Store,
  incoming: BankIncomingFacts,
  order: OrderFacts,
  at: string,
  isFurther?: boolean,
) {
  const { amount } = incoming
  const isTold = toldOf(order, amount, isFurther) > 0
  const known = isTold ? withoutTold(order, amount) : order.money
  const paid = paidByFirm(store, credit(store, incoming, order, at, known), amount, at)
  if (paid.payment_status === 'paid') emit(store, 'payment.received', { order: paid, amount, way: 'transfer' }, at)
}

/** Of an order that isn't sold: the buyer has back all that the seller was asked about, also what nobody has credited. */
function giveAllBack(store: Store, order: OrderFacts, at: string): OrderFacts {
  for (const { id } of uncreditedOf(store, order)) {
    const incoming = store.bankIncoming.get(id)
    if (incoming) store.bankIncoming.put({ ...incoming, given_back: order.id, given_back_sum: undefined })
  }
  return keepMoney(store, order, [], at)
}

/**
 * Nothing has come in advance after all, or it went back: the order owes it. What has paid the rest of a sale stays, whether
 * a carrier has collected it or not.
 */
export const dropPrepaid = (store: Store, order: OrderFacts, at: string): OrderFacts =>
  isSale(order) ? keepMoney(store, order, withoutAdvance(order), at) : giveAllBack(store, order, at)

/** «Оплачено» is taken off. */
export const unmarkPaid = (store: Store, order: OrderFacts, at: string): OrderFacts =>
  isSale(order) ? keepMoney(store, order, withoutRest(order), at) : giveAllBack(store, order, at)

/** What a transfer pays beyond doubt: its purpose names it, and the sum is the right one. The rest is the seller's to judge. */
function orderPaidBy(store: Store, named: readonly OrderFacts[], incoming: BankIncomingFacts, at: string) {
  const { amount } = incoming
  if (isInSeveralShops(named)) return
  const [order, another] = named.filter((one) => {
    const isRight =
      toldPart(one, amount) === amount ||
      owedBefore(one, amount) === amount ||
      isOwed(store, b2bInvoiceOf(store, one), amount, at)
    return isRight && !doubtOf(store, incoming, one)
  })
  return another ? undefined : order
}

/** Several orders are named, and this is just what they need together, or were marked as paid with: each gets its part. */
function paidTogether(store: Store, incoming: BankIncomingFacts, at: string): OrderFacts | undefined {
  const parts = ordersListed(store, incoming).map((order) => {
    const sum = dueOf(order) || cameBy(order, 'marked')
    const doubt = doubtAbout(order, sum)
    return { order, sum, isClear: sum > 0 && isSale(order) && !doubt }
  })
  const [first, ...others] = parts
  const isExact = rounded(sumOf(parts, ({ sum }) => sum) - incoming.amount) === 0
  if (!first || others.length === 0 || !isExact || !parts.every(({ isClear }) => isClear)) return
  for (const { order, sum } of parts) {
    const part = { ...incoming, amount: sum }
    if (order.payment_status === 'paid') credit(store, part, order, at)
    else creditTransfer(store, part, order, at)
  }
  return first.order
}

/** A transfer has reached one of the seller's accounts: it stands in the statement, and pays what it is meant for. */
export function receiveTransfer(store: Store, transfer: BankTransfer, at: string, came_at = at) {
  const { shop_id, provider, amount, payer, purpose } = transfer
  const text = { shop_id, amount, description: `Від: ${payer}`, comment: purpose }
  const invoice = invoiceNamed(store, text)
  const dropper_order = invoice ? undefined : dropperOrderToldBy(store, text)
  const incoming = store.bankIncoming.put({
    id: `${provider}-${shop_id}-t${store.bankIncoming.nextId()}`,
    ...text,
    dropper_order,
    provider,
    at: came_at,
    is_seen: false,
  })
  if (invoice) {
    const isWhole = !invoice.paid_at && receivedOn(store, invoice) >= invoice.amount
    if (isWhole) receivePayment(store, { invoice, amount, way: 'transfer' }, at)
    return { invoice: store.invoice.get(invoice.id) }
  }
  const named = ordersToldBy(store, incoming)
  const order = orderPaidBy(store, named, incoming, at)
  if (order) creditTransfer(store, incoming, order, at)
  else if (!dropper_order && !paidTogether(store, incoming, at)) creditMarked(store, openParts(store, [incoming]), at)
  if (transferUse(store, incoming).paid.length === 0)
    emit(store, 'transfer.unmatched', { incoming: incoming.id, named }, at)
  emit(store, 'transfer.received', { incoming: incoming.id }, at)
  // A prepayment is credited by whoever has asked for it.
  return { order: transferUse(store, incoming).paid[0]?.order, dropper_order }
}
