import { fullName } from '@/core/format'
import { isMarketplace } from '@/core/vocab/channels'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import {
  type B2bInvoiceContent,
  type InvoiceRecord,
  type InvoiceStatus,
  isForGoods,
  isForRest,
} from '@/payments/invoice'
import { orderPurpose } from '@/payments/paymentLink'
import { dueOf } from '@/waybills/cashOnDelivery'
import { HOUR, later } from '../core/days'
import { on } from '../core/events'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { publishCode, withdrawCode } from '../core/publicCodes'
import type { OrderFacts } from '../orders/orderFacts'
import { asIssued, type Issuer, issuerOf, type ShopFacts, shopOf } from '../shops/shopFacts'
import { sumToPay } from './askable'
import { receivedOn } from './transferUse'

export const ACQUIRERS = { monobank: 'Monobank', liqpay: 'LiqPay', wayforpay: 'WayForPay' }
type Acquirer = keyof typeof ACQUIRERS

export interface InvoiceFacts {
  id: number
  number: string
  shop_id: number
  provider: Acquirer | 'b2b'
  /** It pays only a part of its order. */
  is_prepayment?: boolean
  amount: number
  description: string | null
  customer_name: string | null
  customer_phone: string | null
  /** The key of the order that it pays. */
  order: number | null
  created_at: string
  expires_at: string | null
  paid_at: string | null
  /** Only the seller's word says so. With an order, that tells it. */
  is_marked?: boolean
  is_canceled: boolean
  /** By card: the code in the address of the acquirer's page, whether the buyer was there, and the way back from it. */
  code?: string
  is_opened?: boolean
  back_to?: string
  /** To a legal person: what its PDF says. */
  content?: B2bInvoiceContent
  /** Its ФОП as it was when it was issued, and then when it was paid. */
  issuer?: Issuer
  /** What the order of such an invoice cost before, and how it was to be paid until then. */
  order_total?: number
  former_payment?: string
}
declare module '../core/facts' {
  interface Facts {
    invoice: InvoiceFacts
    /** Counts the numbers "INV-…"; holds no records. */
    invoiceNumber: { id: number }
  }
}
declare module '../core/publicCodes' {
  interface PublicCodes {
    acquiring: number
  }
}

export const newInvoiceNumber = (store: Store) => `INV-${String(store.invoiceNumber.nextId()).padStart(5, '0')}`

/** The seller may ask a firm for another sum than the order's, but only for its goods of today, and none that came back. */
export function isStillOwed(invoice: InvoiceFacts, order: OrderFacts): boolean {
  const { provider, amount, is_prepayment, order_total = order.amount_total } = invoice
  if (provider === 'b2b')
    return [order_total, amount].includes(order.amount_total) && order.customer_return?.state !== 'received'
  return is_prepayment ? amount <= sumToPay(order) : amount === sumToPay(order)
}

/** The order may cost more than its firm was asked for. */
const hasPaid = ({ payment_status, money }: OrderFacts, { amount }: InvoiceFacts) =>
  payment_status === 'paid' || money.some(({ by, sum }) => by !== 'carrier' && sum === amount)

/** A transfer is only somebody's word: taking the mark off the order takes it off its invoice. */
function isPaid(store: Store, invoice: InvoiceFacts): boolean {
  const order = invoice.provider === 'b2b' && store.order.get(invoice.order ?? 0)
  return Boolean(invoice.paid_at && (!order || hasPaid(order, invoice)))
}
export function payInvoice(store: Store, invoice: InvoiceFacts, at: string): InvoiceFacts {
  return store.invoice.put({ ...invoice, paid_at: at, issuer: invoice.content && issuerOf(store, invoice.shop_id) })
}
/** Who has been paid stays on a firm's invoice; one that is still to be paid names the ФОП and the account of today. */
export function sellerOn(store: Store, invoice: InvoiceFacts): ShopFacts | undefined {
  const shop = shopOf(store, invoice.shop_id)
  return shop && (isPaid(store, invoice) ? asIssued(shop, invoice.issuer) : shop)
}

export function invoiceStatus(store: Store, invoice: InvoiceFacts, at: string): InvoiceStatus {
  const order = invoice.order === null ? null : store.order.get(invoice.order)
  const isByCard = invoice.provider !== 'b2b'
  if (isPaid(store, invoice)) return 'paid'
  if (invoice.is_canceled || order === undefined || (order && isCanceledStatus(order.status))) return 'canceled'
  // The order was paid in another way, or costs something else by now.
  if (order && !isStillOwed(invoice, order)) return 'canceled'
  if (invoice.expires_at && invoice.expires_at <= at) return 'expired'
  return isByCard && !invoice.is_opened ? 'created' : 'pending'
}
export const isAwaited = (status: InvoiceRecord['status']) => status === 'created' || status === 'pending'

export const acquiringPath = ({ code }: InvoiceFacts) => `/api/acquiring/${code}`

export function invoiceRecord(store: Store, invoice: InvoiceFacts, { origin, at }: Visit): InvoiceRecord {
  const { id, number, description, amount, customer_name, customer_phone, expires_at, created_at } = invoice
  const order = invoice.order === null ? undefined : store.order.get(invoice.order)
  const status = invoiceStatus(store, invoice, at)
  const isSettled = status === 'paid' || status === 'canceled'
  const due = order ? dueOf(order) : rounded(amount - receivedOn(store, invoice))
  const rest = isSettled ? amount : due
  return {
    id,
    number,
    description,
    amount,
    ...(rest < amount && { rest }),
    status,
    payment_url: invoice.code ? origin + acquiringPath(invoice) : null,
    payment_provider: invoice.provider,
    customer_name,
    customer_phone,
    order_id: order?.order_id ?? null,
    order_marketplace: order?.marketplace ?? null,
    expires_at,
    paid_at: status === 'paid' ? invoice.paid_at : null,
    ...(status === 'paid' && invoice.is_marked && { is_marked: true }),
    created_at,
  }
}
interface Visit {
  origin: string
  at: string
}

type CardInvoice = Pick<InvoiceFacts, 'shop_id' | 'amount' | 'description' | 'customer_name' | 'customer_phone'> &
  Partial<Pick<InvoiceFacts, 'order' | 'back_to' | 'is_prepayment'>> & { provider: Acquirer; hours: number }

export function issueCardInvoice(store: Store, { hours, ...asked }: CardInvoice, at: string): InvoiceFacts {
  const id = store.invoice.nextId()
  return store.invoice.put({
    order: null,
    ...asked,
    id,
    number: newInvoiceNumber(store),
    code: publishCode(store, 'acquiring', id),
    created_at: at,
    expires_at: later(at, hours * HOUR),
    paid_at: null,
    is_canceled: false,
  })
}

const ORDER_INVOICE_HOURS = 72

interface OrderPayment extends Visit {
  provider?: Acquirer
  /** A path of this site, to which the buyer returns. */
  backTo?: string
}
/** The acquirer's page for what an order still needs. As long as one can be paid, it is the same one. */
export function orderPaymentUrl(store: Store, order: OrderFacts, payment: OrderPayment): string {
  const { origin, at, provider = 'monobank', backTo } = payment
  const amount = sumToPay(order)
  const open = store.invoice
    .where('order', order.id)
    .find(
      (invoice) =>
        invoice.provider === provider && invoice.amount === amount && isAwaited(invoiceStatus(store, invoice, at)),
    )
  const asked = {
    shop_id: order.shop_id,
    provider,
    amount,
    is_prepayment: amount < dueOf(order),
    description: orderPurpose(order.order_id),
    customer_name: fullName(order.client_first_name, order.client_last_name) || null,
    customer_phone: order.phone || null,
    order: order.id,
    back_to: backTo,
    hours: ORDER_INVOICE_HOURS,
  }
  // The buyer gets it anew, and must not find it ended an hour later.
  const renewed = open && store.invoice.put({ ...open, expires_at: later(at, ORDER_INVOICE_HOURS * HOUR) })
  return origin + acquiringPath(renewed ?? issueCardInvoice(store, asked, at))
}

/** An order's invoices to a legal person, the newest first: beside that only those that have paid a part of it. */
export const b2bInvoicesOf = (store: Store, order: Pick<OrderFacts, 'id'>): InvoiceFacts[] =>
  store.invoice
    .where('order', order.id)
    .filter(({ provider }) => provider === 'b2b')
    .sort((one, other) => other.id - one.id)
export const b2bInvoiceOf = (store: Store, order: Pick<OrderFacts, 'id'>): InvoiceFacts | undefined =>
  b2bInvoicesOf(store, order)[0]

/** The order's firm has paid its newest invoice, and owes more than that asked for: the next one is for the rest. */
export const isPartInvoiced = (store: Store, order: OrderFacts, at: string): boolean => {
  const invoice = b2bInvoiceOf(store, order)
  return order.payment_status !== 'paid' && invoice !== undefined && invoiceStatus(store, invoice, at) === 'paid'
}
/** A firm's invoice that can still be paid, also after its last day. */
export const isPayable = (store: Store, invoice: InvoiceFacts, at: string) =>
  invoice.provider === 'b2b' && ['pending', 'expired'].includes(invoiceStatus(store, invoice, at))

/** It asks for the order's own goods, whatever discount was typed there. */
export const isForAll = ({ content }: Pick<InvoiceFacts, 'content'>, { lines }: OrderFacts) =>
  content !== undefined && isForGoods(content, lines)

/**
 * Whether a firm's invoice says what the order costs: it asks for the order's own goods, with the discount that was typed
 * there. One with other rows or prices may ask for a part; a marketplace's order costs what that says, and what has a receipt
 * costs what stands there.
 */
export const isPriceOf = (invoice: Pick<InvoiceFacts, 'content' | 'amount'>, order: OrderFacts): boolean =>
  !isMarketplace(order.marketplace) &&
  !order.fiscal?.fiscal_code &&
  order.payment_status !== 'paid' &&
  sumToPay(order) === dueOf(order) &&
  isForAll(invoice, order) &&
  !isForRest(invoice, order)

export function removeInvoice(store: Store, { id, code }: InvoiceFacts) {
  if (code) withdrawCode(store, 'acquiring', code)
  store.invoice.remove(id)
}

export const invoicesGoWithShop = on('shop.removed', ({ store, shop }) => {
  for (const invoice of store.invoice.where('shop_id', shop.id)) removeInvoice(store, invoice)
})
