import { isCanceledStatus } from '@/core/orderStatuses'
import { paymentKind } from '@/orders/order'
import { textOf } from './body'
import {
  changeQuantities,
  deleteOrder,
  editOrder,
  linkLine,
  type OrderFacts,
  packOrder,
  receiveCustomerReturn,
  returnByHand,
  startCustomerReturn,
} from './orderFacts'
import { askedOrder, askedOrders } from './orderIndex'
import { type RouteCall, refuse, route } from './route'

// Packing ----------------------------------------------------------------------------------------------------------------

const pack = (isPacked: boolean) => (call: RouteCall<unknown>) => {
  const { packed_at } = packOrder(call.store, askedOrder(call), isPacked, call.now.toISOString())
  return { ok: true, packed_at }
}

// Rozetka ------------------------------------------------------------------------------------------------------------------

const ROZETKA_PAYMENTS = [
  { id: 1, name: 'Оплата при отриманні' },
  { id: 2, name: 'RozetkaPay' },
  { id: 3, name: 'Google Pay' },
  { id: 7, name: 'Безготівковий розрахунок' },
]
/** Only an order "У менеджера" that nobody has paid yet. */
const paymentsOf = (order: OrderFacts) =>
  order.marketplace === 'rozetka' && String(order.status) === '26' && order.payment_status !== 'paid'
    ? ROZETKA_PAYMENTS.filter(({ name }) => name !== order.payment_option_name)
    : []

export default [
  route('POST /api/orders/:id/pack', pack(true), { right: 'orders' }),
  route('POST /api/orders/:id/unpack', pack(false), { right: 'orders' }),
  route<{ orders?: unknown; packed?: unknown }>(
    'POST /api/orders/pack-bulk',
    (call) => {
      const isPacked = call.body.packed !== false
      const changed = askedOrders(call, call.body.orders).filter((order) => Boolean(order.packed_at) !== isPacked)
      for (const order of changed) packOrder(call.store, order, isPacked, call.now.toISOString())
      return { ok: true, changed: changed.length }
    },
    { right: 'orders' },
  ),

  route<{ items?: unknown }>(
    'POST /api/orders/:id/rozetka-quantities',
    (call) => {
      const order = askedOrder(call)
      if (order.marketplace !== 'rozetka') refuse(409, 'Кількість можна змінити лише в замовленні Розетки')
      if (order.ttn || isCanceledStatus(order.status))
        refuse(409, 'Розетка не дає змінити кількість: замовлення вже відправлено або скасовано')
      const wanted = new Map<number, number>()
      for (const one of Array.isArray(call.body.items) ? call.body.items : []) {
        const quantity = Number(one?.quantity)
        if (!Number.isInteger(quantity) || quantity < 1 || quantity > 999) refuse(422, 'Кількість — від 1 до 999')
        wanted.set(Number(one.purchase_id), quantity)
      }
      const known = order.lines.filter((line) => line.purchase_id !== null && wanted.has(line.purchase_id))
      if (known.length === 0 || known.length < wanted.size) refuse(404, 'Товар у замовленні не знайдено')
      changeQuantities(call.store, order, wanted, call.now.toISOString())
    },
    { right: 'order_status' },
  ),
  route('GET /api/orders/:id/rozetka-payment-options', (call) => ({ methods: paymentsOf(askedOrder(call)) }), {
    right: 'orders',
  }),
  route<{ payment_method_id?: unknown }>(
    'PUT /api/orders/:id/rozetka-payment',
    (call) => {
      const order = askedOrder(call)
      const method = paymentsOf(order).find(({ id }) => id === Number(call.body.payment_method_id))
      if (!method) return refuse(409, 'Розетка не дозволяє цей спосіб оплати для замовлення')
      const payment_status = paymentKind(method.name) === 'cod' ? '' : 'unpaid'
      editOrder(call.store, order, { payment_option_name: method.name, payment_status }, call.now.toISOString())
    },
    { right: 'order_status' },
  ),

  route<{ master_sku?: unknown }>(
    'POST /api/orders/:id/items/:item/link',
    (call) => {
      const order = askedOrder(call)
      const line = order.lines.find(({ id }) => String(id) === call.params.item)
      if (!line) return refuse(404, 'Товар у замовленні не знайдено')
      const sku = String(call.body.master_sku ?? '').trim()
      if (!call.store.stock.get(sku)) refuse(404, `Артикулу «${sku}» немає на складі`)
      linkLine(call.store, order, line, sku, call.now.toISOString())
    },
    { right: 'orders' },
  ),
  route(
    'GET /api/sku-links/cards',
    ({ store, query }) => {
      const words = (query.q ?? '').trim().toLowerCase().split(/\s+/).filter(Boolean)
      if (words.length === 0) return { items: [] }
      const found = store.listing
        .all()
        .filter((card) => words.every((word) => `${card.name} ${card.sku}`.toLowerCase().includes(word)))
      return {
        items: found.slice(0, 40).map(({ id: _id, ...card }) => ({
          ...card,
          shop_name: store.shop.get(card.shop_id)?.name ?? '',
          qty: store.stock.get(card.sku)?.qty ?? card.qty,
        })),
      }
    },
    { right: ['orders', 'stock'] },
  ),

  // Returns
  route(
    'POST /api/orders/:id/return-to-stock',
    (call) => {
      const order = askedOrder(call)
      if (!order.stock_deducted) return // it has been done already, perhaps in another tab
      if (order.return_state === null) refuse(409, 'Посилка цього замовлення не повертається')
      returnByHand(call.store, order, call.now.toISOString())
    },
    { right: 'orders' },
  ),
  route<{ ttn?: unknown; reason?: unknown; now?: unknown }>(
    'POST /api/orders/:id/customer-return',
    (call) => {
      const order = askedOrder(call)
      if (order.customer_return) refuse(409, 'Повернення цього замовлення вже оформлено')
      if (!order.stock_deducted) refuse(409, 'Товар цього замовлення вже на складі')
      const { ttn, reason, now } = call.body
      startCustomerReturn(
        call.store,
        order,
        { ttn: textOf(ttn, 60) || null, reason: textOf(reason, 500) || null, now: now === true },
        call.now.toISOString(),
      )
    },
    { right: 'orders' },
  ),
  route(
    'POST /api/orders/:id/customer-return/receive',
    (call) => {
      const order = askedOrder(call)
      if (!order.customer_return) refuse(404, 'Повернення не оформлено')
      receiveCustomerReturn(call.store, order, call.now.toISOString())
    },
    { right: 'orders' },
  ),
  route(
    'DELETE /api/orders/:id/customer-return',
    (call) => {
      const order = askedOrder(call)
      if (order.customer_return?.state === 'received') refuse(409, 'Товар уже повернувся на склад')
      editOrder(call.store, order, { customer_return: null }, call.now.toISOString())
    },
    { right: 'orders' },
  ),

  route(
    'DELETE /api/manual/orders/:id',
    (call) => {
      const order = askedOrder(call)
      if (order.marketplace !== 'manual' && order.marketplace !== 'pos')
        refuse(409, 'Видалити можна лише замовлення свого магазину')
      if (order.fiscal?.fiscal_code) refuse(409, 'Замовлення з фіскальним чеком видалити не можна')
      deleteOrder(call.store, order, call.now.toISOString())
    },
    { right: 'order_cancel' },
  ),
]
