import { fullName } from '@/core/format'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { addedRows } from '@/payments/invoice'
import { isPaidInFull } from '@/waybills/cashOnDelivery'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { amountInWords, rounded } from '../core/money'
import { refuse, route } from '../core/route'
import { b2bInvoiceOf } from '../payments/invoiceFacts'
import { sellerOf, summedLines, vatNote } from '../production/documentFacts'
import { asIssued, shippingShop } from '../shops/shopFacts'
import { editOrder, type OrderFacts } from './orderFacts'
import { askedOrder, askedOrders, ORDER_REFS } from './orderIndex'
import { shownNumber } from './orderNumbers'
import { waybillDay } from './waybillFacts'

/** "Видаткова накладна", in the shape of the seller's other documents, so that one printer serves all. */
function salesWaybill(store: Store, order: OrderFacts, now: Date) {
  const shop = shippingShop(store, order)
  const invoice = b2bInvoiceOf(store, order)
  const payer = invoice?.content?.payer
  const seller = sellerOf(shop && asIssued(shop, order.waybill_issuer))
  const total = order.amount_total
  // The firm's papers tell of the same.
  const added = invoice?.content && invoice.amount === total ? addedRows(invoice.content, order.lines) : []
  const goods = order.lines.map(({ name, quantity, price }) => ({ name, qty: quantity, price }))
  const { items, subtotal } = summedLines([...goods, ...added].map((row) => ({ ...row, unit: 'шт' })))
  return {
    id: order.id,
    doc_type: 'waybill' as const,
    number: order.waybill_no ?? String(shownNumber(store, order) ?? order.order_id),
    doc_date: waybillDay(order, now),
    seller,
    buyer_name: payer?.name || fullName(order.client_last_name, order.client_first_name) || null,
    buyer_edrpou: payer?.edrpou || null,
    buyer_address: payer?.address || order.delivery_address || null,
    vat_percent: 0,
    note: `Замовлення №${order.order_id}${isPaidInFull(order) ? ', оплачено' : ''}`,
    items,
    subtotal,
    vat: 0,
    discount: rounded(subtotal - total),
    total,
    vat_note: vatNote(seller, total),
    total_words: amountInWords(total),
  }
}
/** Every copy has the date and the number of the first one that was printed. */
function madeWaybill(store: Store, order: OrderFacts, now: Date, isPrinted: boolean) {
  const waybill = salesWaybill(store, order, now)
  const at = now.toISOString()
  const printed = { waybill_printed_at: at, waybill_day: waybill.doc_date, waybill_no: waybill.number }
  if (isPrinted) editOrder(store, order, printed, at)
  return waybill
}
const NO_WAYBILL = 'Замовлення скасовано: видаткової накладної для нього немає'

export default [
  route('GET /api/orders/:id/waybill', { right: 'orders', query: { mark: field.flag().default(false) } }, (call) => {
    const order = askedOrder(call)
    if (isCanceledStatus(order.status)) refuse(409, NO_WAYBILL)
    return madeWaybill(call.store, order, call.now, call.query.mark)
  }),
  route(
    'POST /api/orders/waybills',
    { right: 'orders', body: { refs: ORDER_REFS, mark: field.flag().default(false) } },
    (call) => {
      const { store, now } = call
      const orders = askedOrders(call, call.body.refs)
      const good = orders.filter((order) => !isCanceledStatus(order.status))
      return {
        docs: good.map((order) => madeWaybill(store, order, now, call.body.mark)),
        errors: orders.filter((order) => !good.includes(order)).map(({ id }) => ({ id, error: NO_WAYBILL })),
      }
    },
  ),
]
