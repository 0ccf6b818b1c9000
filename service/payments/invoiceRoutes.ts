import { mayUseShop } from '@/core/access'
import { normalizePhoneUa } from '@/core/format'
import type { InvoiceList, InvoiceRecord } from '@/payments/invoice'
import { dueOf } from '@/waybills/cashOnDelivery'
import { timeBefore } from '../core/days'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { rounded, sumOf } from '../core/money'
import { playedAnswer, playsIn } from '../core/played'
import { refuse } from '../core/refusal'
import { type RouteCall, route } from '../core/route'
import { customerByPhone } from '../crm/customerFacts'
import { groupBy } from '../finance/sums'
import { isSale } from '../orders/orderEconomics'
import type { OrderFacts } from '../orders/orderFacts'
import { isCalledIn, isPaidTo, ordersToldBy } from '../shops/bankFacts'
import { askedShop, shopRecord } from '../shops/shopFacts'
import { sumToPay } from './askable'
import { awaitNoTransfer, b2bInvoiceFile } from './b2bFacts'
import { receivePayment } from './incomingMoney'
import {
  type InvoiceFacts,
  invoiceRecord,
  invoiceStatus,
  isAwaited,
  issueCardInvoice,
  removeInvoice,
} from './invoiceFacts'

type Call = RouteCall<unknown, unknown>

function askedInvoice({ store, user, params }: Call): InvoiceFacts {
  const invoice = store.invoice.get(Number(params.id))
  return invoice && mayUseShop(user, invoice.shop_id) ? invoice : refuse(404, 'Рахунок не знайдено')
}
/** The buyer may have paid while the seller was deciding. */
function unpaidInvoice(call: Call): InvoiceFacts {
  const invoice = askedInvoice(call)
  return invoiceStatus(call.store, invoice, call.at) === 'paid' ? refuse(409, 'Рахунок уже оплачено') : invoice
}
const readInvoice = (call: Call): InvoiceRecord => invoiceRecord(call.store, askedInvoice(call), call)

/** A firm's invoice and the links for a card ask for the same money where they belong to one order. */
const sumsByOrder = (store: Store, records: readonly InvoiceRecord[], sumOfOrder: (own: InvoiceRecord[]) => number) =>
  sumOf([...groupBy(records, ({ id }) => store.invoice.get(id)?.order ?? `no order ${id}`).values()], sumOfOrder)
const amountOf = ({ amount }: InvoiceRecord) => amount
const owedFor = (own: readonly InvoiceRecord[]) => Math.max(...own.map(({ amount, rest }) => rest ?? amount))
/** A firm may pay late. */
const isStillAwaited = ({ status, payment_provider }: InvoiceRecord) =>
  isAwaited(status) || (payment_provider === 'b2b' && status === 'expired')
/** Payments by card add up, and so do a firm's; either may tell of the same money. */
function paidFor(own: readonly InvoiceRecord[]) {
  const ways = groupBy(own, ({ payment_provider }) => payment_provider === 'b2b')
  return Math.max(...[...ways.values()].map((records) => sumOf(records, amountOf)))
}

interface Asked {
  shop_id: number
  amount: number
  description: string
  customer_phone: string
}
/** Whose purpose names an order that still needs so much, asks for its money: the parcel then collects the rest. */
function orderNamed(store: Store, { shop_id, amount, description, customer_phone }: Asked): OrderFacts | undefined {
  const payer = customerByPhone(store, normalizePhoneUa(customer_phone) ?? '')
  const named = ordersToldBy(store, { shop_id, amount, comment: description, description: '' })
  const [order, another] = named.filter(
    (one) =>
      isCalledIn(description, one) &&
      (!payer || payer.id === one.customer_id) &&
      isPaidTo(store, one, shop_id) &&
      isSale(one) &&
      amount <= sumToPay(one),
  )
  return another ? undefined : order
}

const INVOICES = { right: 'invoices' } as const

export default [
  route('GET /api/invoices', { ...INVOICES, query: { status: field.text(20).optional() } }, (call): InvoiceList => {
    const { store, query, now } = call
    const all = store.invoice
      .all()
      .filter(({ shop_id }) => call.isShopShown(shop_id))
      .sort((one, other) => other.created_at.localeCompare(one.created_at) || other.id - one.id)
      .map((invoice) => invoiceRecord(store, invoice, call))
    const since = timeBefore(now, 30)
    return {
      items: all.filter(({ status }) => !query.status || status === query.status),
      summary: {
        unpaid_uah: sumsByOrder(store, all.filter(isStillAwaited), owedFor),
        paid_30d_uah: sumsByOrder(
          store,
          all.filter(({ paid_at }) => paid_at && paid_at >= since),
          paidFor,
        ),
      },
    }
  }),
  route(
    'POST /api/invoices',
    {
      ...INVOICES,
      body: {
        shop_id: field.id(),
        amount: field.amount(),
        description: field.text(280).default(''),
        customer_name: field.text().default(''),
        customer_phone: field.text(30).default(''),
        validity_hours: field.whole(1, 72).default(24),
      },
    },
    (call) => {
      const { store, body, at } = call
      const shop = askedShop(call, body.shop_id)
      if (!shopRecord(shop).has_mono_acquire) refuse(409, 'У цього ФОПа не підключено Monobank Acquiring')
      if (body.amount < 1) refuse(422, 'Найменша сума рахунку — 1 ₴')
      if (playsIn('refused', body.description)) refuse(400, 'Monobank не створив рахунок: еквайринг призупинено')
      const amount = rounded(body.amount)
      const order = orderNamed(store, { ...body, shop_id: shop.id, amount })
      const asked = {
        shop_id: shop.id,
        provider: 'monobank' as const,
        amount,
        order: order?.id ?? null,
        is_prepayment: order && amount < dueOf(order),
        description: body.description || null,
        customer_name: body.customer_name || null,
        customer_phone: body.customer_phone || null,
        hours: body.validity_hours,
      }
      return playedAnswer(invoiceRecord(store, issueCardInvoice(store, asked, at), call), body.description)
    },
  ),
  route('GET /api/invoices/:id', INVOICES, readInvoice),
  // The acquirer played here reports every payment at once: asking it again finds nothing newer.
  route('POST /api/invoices/:id/refresh-status', INVOICES, readInvoice),
  route('POST /api/invoices/:id/cancel', INVOICES, (call) => {
    const invoice = unpaidInvoice(call)
    call.store.invoice.put({ ...invoice, is_canceled: true })
    awaitNoTransfer(call.store, invoice, call.at)
  }),
  route('POST /api/invoices/:id/mark-paid', { ...INVOICES, body: { unset: field.flag().optional() } }, (call) => {
    const invoice = askedInvoice(call)
    if (call.body.unset) {
      if (!invoice.is_marked) refuse(409, 'Цю оплату позначили не тут')
      return void call.store.invoice.put({ ...invoice, paid_at: null, is_marked: undefined })
    }
    const status = invoiceStatus(call.store, invoice, call.at)
    if (invoice.provider !== 'b2b') refuse(409, 'Оплату карткою підтверджує банк')
    if (status === 'canceled') refuse(409, 'Рахунок скасовано')
    if (status === 'paid') return
    const marked = { ...invoice, ...(invoice.order === null && { is_marked: true }) }
    receivePayment(call.store, { invoice: marked, amount: invoice.amount, way: 'hand' }, call.at)
  }),
  route('GET /api/invoices/:id/b2b-pdf', INVOICES, (call) => b2bInvoiceFile(call.store, askedInvoice(call))),
  route('DELETE /api/invoices/:id', INVOICES, (call) => {
    const invoice = unpaidInvoice(call)
    removeInvoice(call.store, invoice)
    awaitNoTransfer(call.store, invoice, call.at)
  }),
]
