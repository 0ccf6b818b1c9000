import { isOwnSale } from '@/core/vocab/channels'
import { isCashOnDelivery, POS_PAYMENT_LABELS } from '@/core/vocab/payments'
import {
  type B2bInvoiceContent,
  type B2bPayer,
  b2bTotals,
  invoiceFileName,
  invoicePurpose,
  paidAhead,
  type SavedPayer,
} from '@/payments/invoice'
import { digitsOf } from '@/payments/paymentLink'
import { file } from '../core/answers'
import { addDays, dayStart, later } from '../core/days'
import type { Store } from '../core/facts'
import { refuse } from '../core/refusal'
import { editOrder, type OrderFacts, saveParcel } from '../orders/orderFacts'
import { issuerOf, type ShopFacts, shopRecord } from '../shops/shopFacts'
import { b2bInvoicesOf, type InvoiceFacts, isPartInvoiced, isPriceOf, newInvoiceNumber, sellerOn } from './invoiceFacts'

declare module '../core/facts' {
  interface Facts {
    b2bPayer: SavedPayer
  }
}

/** Why this ФОП can issue no invoice, or nothing. */
export const sellerProblem = (shop: ShopFacts | undefined): string | null =>
  shop && shopRecord(shop).has_requisites
    ? null
    : `Для рахунку заповніть реквізити «${shop?.name ?? 'ФОП'}»: назву, ЄДРПОУ або РНОКПП та IBAN.`

/** A firm is known by its code, one without a code by its name: a namesake keeps the code that it has. */
function rememberPayer(store: Store, payer: B2bPayer) {
  const known = payer.edrpou
    ? store.b2bPayer.find('edrpou', payer.edrpou)
    : store.b2bPayer.where('name', payer.name).find(({ edrpou }) => !edrpou)
  store.b2bPayer.put({ ...payer, id: known?.id ?? store.b2bPayer.nextId() })
}

interface Issuer {
  shop_id: number
  order?: OrderFacts
}
/** An order's invoice bears the order's number, and a later one takes its place, unless that has paid its part. */
export function issueB2bInvoice(store: Store, { shop_id, order: sold }: Issuer, asked: B2bInvoiceContent, at: string) {
  const payer = { ...asked.payer, edrpou: digitsOf(asked.payer.edrpou) }
  // The form always has an empty row at hand.
  const items = asked.items.filter(({ name, price }) => name || price > 0)
  const content = { ...asked, payer, items }
  const { total } = b2bTotals(content)
  if (items.length === 0) refuse(422, 'Додайте хоча б одну позицію')
  if (items.some(({ name, qty }) => !name || qty <= 0)) refuse(422, 'У кожної позиції мають бути назва й кількість')
  if (total <= 0 || total >= 1e9) refuse(422, 'Сума рахунку має бути більшою за нуль і меншою за мільярд')

  rememberPayer(store, payer)
  const issued = sold ? b2bInvoicesOf(store, sold) : []
  const isPartPaid = sold !== undefined && isPartInvoiced(store, sold, at)
  const known = isPartPaid ? undefined : issued[0]
  const former_payment = (sold && awaitTransfer(store, sold, at)) ?? known?.former_payment
  const order = sold && withFormerPrice(store, sold.id, known, at)
  if (order && isPriceOf({ amount: total, content }, order))
    editOrder(store, order, { price: total, agreed_price: undefined }, at)
  // What was paid to a former ФОП stays his; what wasn't is issued anew by the one of today.
  const issuer = (known?.paid_at && known.issuer) || issuerOf(store, shop_id)
  const isAnother = known?.issuer && known.issuer.edrpou !== issuer?.edrpou
  const place = isPartPaid ? issued.length + 1 : issued.length
  const number = order ? order.order_id + (place > 1 ? `-${place}` : '') : newInvoiceNumber(store)
  return store.invoice.put({
    id: known?.id ?? store.invoice.nextId(),
    number,
    shop_id,
    provider: 'b2b',
    amount: total,
    description: invoicePurpose(number),
    customer_name: payer.name,
    customer_phone: order?.phone || null,
    order: order?.id ?? null,
    created_at: known && !isAnother ? known.created_at : at,
    expires_at: content.due_date && endOfDay(content.due_date),
    paid_at: order?.payment_status === 'paid' ? (known?.paid_at ?? at) : null,
    is_canceled: false,
    content,
    issuer,
    order_total: order?.amount_total,
    former_payment,
  })
}
/** The order costs again what it did before its invoice. */
function withFormerPrice(store: Store, id: number, invoice: InvoiceFacts | undefined, at: string) {
  const order = store.order.get(id)
  const isOpen = order && order.payment_status !== 'paid' && !order.fiscal?.fiscal_code
  return isOpen && invoice?.order_total && order.price === invoice.amount
    ? editOrder(store, order, { price: invoice.order_total, agreed_price: undefined }, at)
    : order
}

const isStillHere = ({ parcel, payment_status }: OrderFacts) =>
  (parcel === null || parcel.category === 'created') && payment_status !== 'paid'
/**
 * Firms pay by transfer: until the parcel of an own order or a site's leaves, it is not to collect the same money. Gives how
 * the order was to be paid.
 */
function awaitTransfer(store: Store, order: OrderFacts, at: string): string | undefined {
  const { marketplace, payment_option_name } = order
  if (!isOwnSale(marketplace) || !isStillHere(order) || !isCashOnDelivery(payment_option_name)) return
  saveParcel(store, order, { typed: undefined }, at, { payment_option_name: POS_PAYMENT_LABELS.iban })
  return payment_option_name
}
/** No firm is to pay by this invoice any more: the parcel collects the money after all. */
export function awaitNoTransfer(store: Store, invoice: InvoiceFacts, at: string) {
  const { order: id, former_payment } = invoice
  const order = withFormerPrice(store, id ?? 0, invoice, at)
  if (order && former_payment && isStillHere(order) && order.payment_option_name === POS_PAYMENT_LABELS.iban)
    saveParcel(store, order, {}, at, { payment_option_name: former_payment })
}

const endOfDay = (day: string) => later(dayStart(addDays(day, 1)), -1)

export function b2bInvoiceFile(store: Store, invoice: InvoiceFacts) {
  const { number, created_at, content } = invoice
  if (!content) return refuse(409, 'PDF є лише в рахунку для юрособи')
  const seller = sellerOn(store, invoice)
  const problem = sellerProblem(seller)
  if (!seller || problem) return refuse(409, problem ?? '')
  const order = store.order.get(invoice.order ?? 0)
  const prepaid = order ? paidAhead(content, order, order.lines) : 0
  return file({
    name: invoiceFileName(number),
    type: 'application/pdf',
    bytes: async () => (await import('./invoicePdf')).invoicePdf({ number, created_at, content, seller, prepaid }),
  })
}
