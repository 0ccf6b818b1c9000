import type { BankProvider } from '@/shops/incomings'
import { emit, on } from '../core/events'
import type { Store } from '../core/facts'
import { editOrder, markPaid, type OrderFacts, prepay } from '../orders/orderFacts'
import { dueOf, isInSeveralShops, ordersToldBy, owedBefore } from '../shops/bankFacts'
import { agreedInvoice, b2bInvoiceOf, type InvoiceFacts, isPayable, isStillOwed } from './invoiceFacts'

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

/** Who pays what a firm's invoice asks for, or a part of it, has bought the goods for that: receipt and turnover go by it. */
export function soldFor(store: Store, order: OrderFacts, amount: number, at: string): OrderFacts {
  const invoice = agreedInvoice(store, order, at)
  if (!invoice || invoice.amount === order.amount_total) return order
  const isPart = amount < Math.min(invoice.amount, order.amount_total)
  if (!isPart && amount !== invoice.amount) return order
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

/** What a transfer pays beyond doubt: its purpose names it, and the sum is the right one. The rest is the seller's to judge. */
function paidBy(
  store: Store,
  named: readonly OrderFacts[],
  { amount, purpose }: BankTransfer,
  at: string,
): Pick<Payment, 'invoice' | 'order'> {
  const isOwed = (invoice: InvoiceFacts | undefined) => invoice?.amount === amount && isPayable(store, invoice, at)
  const [invoiceNumber] = /INV-\d+/i.exec(purpose) ?? []
  if (invoiceNumber) return { invoice: store.invoice.where('number', invoiceNumber.toUpperCase()).find(isOwed) }

  if (isInSeveralShops(named)) return {}
  const [order, another] = named.filter((one) => owedBefore(one, amount) === amount || isOwed(b2bInvoiceOf(store, one)))
  return another ? {} : { order }
}

/** A transfer reaches one of the seller's accounts: it stands in the statement, and pays what it is meant for. */
export function receiveTransfer(store: Store, transfer: BankTransfer, at: string): Pick<Payment, 'invoice' | 'order'> {
  const { shop_id, provider, amount, payer, purpose } = transfer
  const told = { shop_id, amount, description: `Від: ${payer}`, comment: purpose }
  const named = ordersToldBy(store, told)
  const { invoice, order } = paidBy(store, named, transfer, at)
  const { id: incoming } = store.bankIncoming.put({
    id: `${provider}-${shop_id}-t${store.bankIncoming.nextId()}`,
    ...told,
    provider,
    at,
    paid: order ? { order: order.id, is_full: true } : null,
    is_seen: false,
  })
  if (invoice || order) receivePayment(store, { invoice, order, amount, way: 'transfer' }, at)
  else emit(store, 'transfer.unmatched', { incoming, named }, at)
  return { invoice, order }
}
