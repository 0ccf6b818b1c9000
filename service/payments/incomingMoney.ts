import type { BankProvider } from '@/shops/incomings'
import { dueOf } from '@/waybills/cashOnDelivery'
import { emit, on } from '../core/events'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { isRefused, isSale } from '../orders/orderEconomics'
import { editOrder, markPaid, type OrderFacts, prepay } from '../orders/orderFacts'
import { toldPart, unpaidStatus } from '../orders/orderMoney'
import {
  type BankIncomingFacts,
  countAsPart,
  creditPart,
  dropperOrderToldBy,
  isInSeveralShops,
  ordersToldBy,
  releasePayments,
} from '../shops/bankFacts'
import { agreedTotal, collectedFor, isPaidToCarrier, totalWithout, withoutPrepaid } from '../waybills/collectedSum'
import { doubtAbout, isAgreedRest, owedBefore, toldOf } from './askable'
import { b2bInvoiceOf, type InvoiceFacts, invoicePaidWith, isPayable, isStillOwed } from './invoiceFacts'
import { isPaidInAdvance } from './receiptFacts'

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
  }
}

const credit = (store: Store, order: OrderFacts, invoice: InvoiceFacts | undefined, at: string) =>
  invoice?.is_prepayment && invoice.amount < dueOf(order)
    ? prepay(store, order, invoice.amount, at)
    : markPaid(store, order, true, at)

/**
 * Who pays what was agreed on for the parcel, or what a firm's invoice asks for or a part of it, has bought the goods for
 * that: receipt and turnover go by it.
 */
function soldFor(store: Store, order: OrderFacts, amount: number, at: string, isFurther?: boolean): OrderFacts {
  if (isAgreedRest(store, order, amount, isFurther)) return atAgreedSum(store, order, at)
  const invoice = invoicePaidWith(store, order, amount, at)
  if (!invoice || invoice.amount === order.amount_total) return order
  const { amount: amount_total } = store.invoice.put({ ...invoice, order_total: invoice.amount })
  return editOrder(store, order, { amount_total }, at)
}

/** Money has come for an invoice or an order, whoever reports it. An invoice's order is paid with it. */
export function receivePayment(store: Store, payment: Payment, at: string) {
  const invoice = payment.invoice && store.invoice.put({ ...payment.invoice, paid_at: at })
  const owed = payment.order ?? (invoice?.order ? store.order.get(invoice.order) : undefined)
  const isOwed = owed && owed.payment_status !== 'paid'
  const order = isOwed ? credit(store, soldFor(store, owed, payment.amount, at), invoice, at) : owed
  emit(store, 'payment.received', { ...payment, invoice, order }, at)
}

/** The order costs what its parcel collects by the agreement of seller and buyer, unless he has refused it. */
export function atAgreedSum(store: Store, order: OrderFacts, at: string): OrderFacts {
  const amount_total = isRefused(order) ? totalWithout(store, order) : agreedTotal(store, order)
  return amount_total === order.amount_total ? order : editOrder(store, order, { amount_total }, at)
}

/** The buyer has taken his parcel, and paid the carrier what that collects. What is missing stays owed. */
export function receiveCollected(store: Store, asked: OrderFacts, at: string): OrderFacts {
  const collected = collectedFor(store, asked)
  const order = atAgreedSum(store, asked, at)
  if (order.payment_status === 'paid') return order
  if (rounded(dueOf(order) - collected) < 1) return markPaid(store, order, true, at)
  const paid_to_carrier = rounded((order.paid_to_carrier ?? 0) + collected)
  return editOrder(store, order, { paid_to_carrier }, at)
}

export const invoiceFollowsOrder = on('order.paid', ({ store, order, at }) => {
  const invoice = b2bInvoiceOf(store, order)
  if (invoice && !invoice.is_canceled && isStillOwed(store, invoice, order))
    store.invoice.put({ ...invoice, paid_at: at })
})

interface BankTransfer {
  shop_id: number
  provider: BankProvider
  amount: number
  payer: string
  purpose: string
}

const isOwed = (store: Store, invoice: InvoiceFacts | undefined, amount: number, at: string) =>
  invoice?.amount === amount && isPayable(store, invoice, at)

/**
 * A transfer pays its order, or a part of it. What is missing stays owed, but for kopecks; what is too much is the buyer's.
 * `isFurther`: the seller says that it has come beside the prepayment that he has noted, and is not that one.
 */
export function creditTransfer(
  store: Store,
  incoming: BankIncomingFacts,
  asked: OrderFacts,
  at: string,
  isFurther?: boolean,
) {
  const { amount } = incoming
  const isInvoiced = isOwed(store, b2bInvoiceOf(store, asked), amount, at)
  const more = isInvoiced ? 0 : rounded(amount - owedBefore(store, asked, amount, isFurther))
  const surplus = more >= 1 ? more : undefined
  const needed = rounded(amount - (surplus ?? 0))
  const isWhole = isInvoiced || isAgreedRest(store, asked, needed, isFurther)
  const order = soldFor(store, asked, needed, at, isFurther)
  const told = toldOf(store, order, amount, isFurther)
  const due = dueOf(order)
  const isPart = !isWhole && (due === 0 || rounded(due + told - needed) >= 1)
  if (isPart) return void creditPart(store, incoming, order, at, { surplus, told })
  store.bankIncoming.put({ ...incoming, paid: { order: order.id, is_full: true, surplus } })
  const noted = { prepaid: rounded(order.prepaid - (order.prepaid_told ?? 0)), prepaid_told: 0 }
  const owing = told > 0 ? editOrder(store, order, noted, at) : order
  receivePayment(store, { order: owing, amount, way: 'transfer' }, at)
}

/**
 * Nothing has come in advance after all, or it went back: the order owes it, and what the bank told of is free. What has
 * paid the rest of a sale stays, whether a carrier has collected it or not.
 */
export function dropPrepaid(store: Store, order: OrderFacts, at: string): OrderFacts {
  const isSold = isSale(order)
  const { paid_to_carrier = 0 } = order
  // Where the carrier has brought all that was missing, the mark "paid" alone tells of it.
  const isCollected = paid_to_carrier === 0 && isPaidToCarrier(store, order) && !isPaidInAdvance(store, order)
  const isRestHere = isSold && order.payment_status === 'paid' && !isCollected
  const prepaid = isRestHere ? rounded(order.amount_total - order.prepaid - paid_to_carrier) : 0
  withoutPrepaid(store, order)
  releasePayments(store, order, false)
  if (isRestHere) countAsPart(store, order)
  const left = { prepaid, prepaid_told: 0, prepaid_by_mark: 0, paid_to_carrier: isSold ? paid_to_carrier : 0 }
  const owing = editOrder(store, order, { ...left, payment_status: unpaidStatus(order) }, at)
  return isSold && isCollected ? receiveCollected(store, owing, at) : owing
}

/** «Оплачено» is taken off. Where nothing is sold, the buyer has back all that he had paid, also what had come in advance. */
export function unmarkPaid(store: Store, order: OrderFacts, at: string): OrderFacts {
  const unpaid = markPaid(store, order, false, at)
  releasePayments(store, order)
  return isSale(order) ? unpaid : dropPrepaid(store, unpaid, at)
}

/** What a transfer pays beyond doubt: its purpose names it, and the sum is the right one. The rest is the seller's to judge. */
function paidBy(
  store: Store,
  named: readonly OrderFacts[],
  { amount, purpose }: BankTransfer,
  at: string,
): Pick<Payment, 'invoice' | 'order'> {
  const [invoiceNumber] = /INV-\d+/i.exec(purpose) ?? []
  if (invoiceNumber) {
    const numbered = store.invoice.where('number', invoiceNumber.toUpperCase())
    return { invoice: numbered.find((one) => isOwed(store, one, amount, at)) }
  }
  if (isInSeveralShops(named)) return {}
  const [order, another] = named.filter(
    (one) =>
      !doubtAbout(store, one, amount) &&
      (toldPart(one) === amount ||
        owedBefore(store, one, amount) === amount ||
        isOwed(store, b2bInvoiceOf(store, one), amount, at)),
  )
  return another ? {} : { order }
}

/** A transfer reaches one of the seller's accounts: it stands in the statement, and pays what it is meant for. */
export function receiveTransfer(store: Store, transfer: BankTransfer, at: string) {
  const { shop_id, provider, amount, payer, purpose } = transfer
  const text = { shop_id, amount, description: `Від: ${payer}`, comment: purpose }
  const dropper_order = dropperOrderToldBy(store, text)
  const told = { ...text, dropper_order }
  const named = ordersToldBy(store, told)
  const { invoice, order } = paidBy(store, named, transfer, at)
  const incoming = store.bankIncoming.put({
    id: `${provider}-${shop_id}-t${store.bankIncoming.nextId()}`,
    ...told,
    provider,
    at,
    paid: null,
    is_seen: false,
  })
  if (order) creditTransfer(store, incoming, order, at)
  else if (invoice) receivePayment(store, { invoice, amount, way: 'transfer' }, at)
  else emit(store, 'transfer.unmatched', { incoming: incoming.id, named }, at)
  return { invoice, order, dropper_order }
}
