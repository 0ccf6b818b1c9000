import { isCanceledStatus } from '@/core/orderStatuses'
import { kyivDay } from './days'
import type { Store } from './facts'
import { amountInWords, rounded, shownSum } from './money'
import { editOrder, type OrderFacts } from './orderFacts'
import { askedOrder, askedOrders } from './orderIndex'
import { refuse, route } from './route'
import { shippingShop } from './shopFacts'

/** "Видаткова накладна", in the shape of the seller's other documents, so that one printer serves all. */
function salesWaybill(store: Store, order: OrderFacts, now: Date) {
  const shop = shippingShop(store, order)
  const items = order.lines.map(({ name, quantity, price }) => ({
    name,
    qty: quantity,
    unit: 'шт',
    price,
    sum: rounded(price * quantity),
  }))
  const subtotal = rounded(items.reduce((total, line) => total + line.sum, 0))
  const vat_percent = shop?.vat_payer ? 20 : 0
  const total = order.amount_total
  return {
    id: order.id,
    doc_type: 'waybill' as const,
    number: String(order.local_no ?? order.order_id),
    doc_date: kyivDay(now),
    seller: {
      shop_id: shop?.id ?? null,
      name: shop?.legal_name ?? shop?.name ?? null,
      edrpou: shop?.edrpou ?? null,
      iban: shop?.iban ?? null,
      address: shop?.legal_address ?? null,
    },
    buyer_name: [order.client_last_name, order.client_first_name].filter(Boolean).join(' ') || null,
    buyer_edrpou: null,
    buyer_address: order.delivery_address || null,
    vat_percent: 0,
    note: `Замовлення №${order.order_id}`,
    items,
    subtotal,
    vat: 0,
    discount: rounded(Math.max(0, subtotal - total)),
    total,
    vat_note: vat_percent ? `У тому числі ПДВ ${vat_percent}%: ${shownSum(rounded(total / 6))}` : 'Без ПДВ',
    total_words: amountInWords(total),
  }
}
const NO_WAYBILL = 'Замовлення скасовано: видаткової накладної для нього немає'

export default [
  route(
    'GET /api/orders/:id/waybill',
    (call) => {
      const order = askedOrder(call)
      if (isCanceledStatus(order.status)) refuse(409, NO_WAYBILL)
      const at = call.now.toISOString()
      if (call.query.mark === 'true') editOrder(call.store, order, { waybill_printed_at: at }, at)
      return salesWaybill(call.store, order, call.now)
    },
    { right: 'orders' },
  ),
  route<{ refs?: unknown; mark?: unknown }>(
    'POST /api/orders/waybills',
    (call) => {
      const { store, now } = call
      const orders = askedOrders(call, call.body.refs)
      const good = orders.filter((order) => !isCanceledStatus(order.status))
      const at = now.toISOString()
      if (call.body.mark === true) for (const order of good) editOrder(store, order, { waybill_printed_at: at }, at)
      return {
        docs: good.map((order) => salesWaybill(store, order, now)),
        errors: orders.filter((order) => !good.includes(order)).map(({ id }) => ({ id, error: NO_WAYBILL })),
      }
    },
    { right: 'orders' },
  ),
]
