import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { typedTtn } from '@/orders/order'
import { TAKES_GOODS_BACK } from '@/orders/takesGoodsBack'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import { refuseUnheard } from '../shops/cabinets'
import { askedRow } from '../stock/asked'
import {
  changeQuantities,
  deleteOrder,
  dropCustomerReturn,
  editOrder,
  linkLine,
  type OrderFacts,
  packOrder,
  receiveCustomerReturn,
  returnByHand,
  startCustomerReturn,
} from './orderFacts'
import { askedOrder, askedOrders, ORDER_REFS } from './orderIndex'
import { logOrder } from './orderLog'

// Packing ----------------------------------------------------------------------------------------------------------------

const pack = (isPacked: boolean) => (call: RouteCall) => {
  const { packed_at } = packOrder(call.store, askedOrder(call), isPacked, call.at)
  return { ok: true, packed_at }
}

// Rozetka ------------------------------------------------------------------------------------------------------------------

const ROZETKA_PAYMENTS = [
  { id: 1, name: 'Оплата при отриманні' },
  { id: 2, name: 'RozetkaPay' },
  { id: 3, name: 'Google Pay' },
  { id: 7, name: 'Безготівковий розрахунок' },
]
const NEW_QUANTITY = field.object({
  purchase_id: field.id(),
  quantity: field.whole(1, 999, 'Кількість — від 1 до 999'),
})
/** The carrier knows what the parcel has to collect, also while its number is still awaited. */
const hasWaybill = (store: Store, { id, ttn }: OrderFacts) => Boolean(ttn || store.rzdRequest.get(id))
/** Only an order "У менеджера" that nobody has paid yet. */
const paymentsOf = (store: Store, order: OrderFacts) =>
  order.marketplace === 'rozetka' &&
  String(order.status) === '26' &&
  order.payment_status !== 'paid' &&
  !hasWaybill(store, order)
    ? ROZETKA_PAYMENTS.filter(({ name }) => name !== order.payment_option_name)
    : []

/** Nobody would follow goods that still travel, nor the money that their parcel collects. */
function needGoodsAtRest({ parcel, stock_deducted, return_state, customer_return }: OrderFacts) {
  const place = parcel?.category ?? ''
  const isComing = customer_return?.state === 'waiting' || ['refused', 'returned'].includes(place)
  if (!stock_deducted || return_state === 'received_back') return
  if (isComing || (return_state !== null && return_state !== 'handed_over' && place !== 'delivered'))
    refuse(409, 'Товар ще повертається: видаліть замовлення, коли він буде на складі')
  if (['in_transit', 'arrived'].includes(place)) refuse(409, 'Посилка ще в перевізника: спершу скасуйте замовлення')
}

export default [
  route('POST /api/orders/:id/pack', { right: 'orders' }, pack(true)),
  route('POST /api/orders/:id/unpack', { right: 'orders' }, pack(false)),
  route(
    'POST /api/orders/pack-bulk',
    { right: 'orders', body: { orders: ORDER_REFS, packed: field.flag().default(true) } },
    (call) => {
      const isPacked = call.body.packed
      const changed = askedOrders(call, call.body.orders).filter((order) => Boolean(order.packed_at) !== isPacked)
      for (const order of changed) packOrder(call.store, order, isPacked, call.at)
      return { ok: true, changed: changed.length }
    },
  ),

  route(
    'POST /api/orders/:id/rozetka-quantities',
    { right: 'order_status', body: { items: field.list(NEW_QUANTITY, 200) } },
    (call) => {
      const order = askedOrder(call)
      if (order.marketplace !== 'rozetka') refuse(409, 'Кількість можна змінити лише в замовленні Розетки')
      refuseUnheard(call.store, order)
      if (hasWaybill(call.store, order) || isCanceledStatus(order.status))
        refuse(409, 'Розетка не дає змінити кількість: замовлення вже відправлено або скасовано')
      const wanted = new Map(call.body.items.map(({ purchase_id, quantity }) => [purchase_id, quantity]))
      const known = order.lines.filter((line) => line.purchase_id !== null && wanted.has(line.purchase_id))
      if (known.length === 0 || known.length < wanted.size) refuse(404, 'Товар у замовленні не знайдено')
      changeQuantities(call.store, order, wanted, call.at)
      for (const { name, quantity, purchase_id } of known) {
        const now = wanted.get(purchase_id ?? 0)
        if (now !== quantity) logOrder({ ...call, order }, `кількість «${name}»: ${quantity} → ${now}`)
      }
    },
  ),
  route('GET /api/orders/:id/rozetka-payment-options', { right: 'orders' }, (call) => ({
    methods: paymentsOf(call.store, askedOrder(call)),
  })),
  route(
    'PUT /api/orders/:id/rozetka-payment',
    { right: 'order_status', body: { payment_method_id: field.id() } },
    (call) => {
      const order = askedOrder(call)
      const method = paymentsOf(call.store, order).find(({ id }) => id === call.body.payment_method_id)
      if (!method) return refuse(409, 'Розетка не дозволяє цей спосіб оплати для замовлення')
      editOrder(call.store, order, { payment_option_name: method.name, is_payment_awaited: true }, call.at)
      logOrder({ ...call, order }, `спосіб оплати «${order.payment_option_name}» → «${method.name}»`)
    },
  ),

  route(
    'POST /api/orders/:id/items/:item/link',
    { right: 'orders', body: { master_sku: field.text().default('') } },
    (call) => {
      call.need('stock_edit')
      const order = askedOrder(call)
      const line = order.lines.find(({ id }) => String(id) === call.params.item)
      if (!line) return refuse(404, 'Товар у замовленні не знайдено')
      const sku = call.body.master_sku
      linkLine(call.store, order, line, askedRow(call.store, sku).id, call.at)
    },
  ),

  // Returns
  route('POST /api/orders/:id/return-to-stock', { right: 'orders' }, (call) => {
    call.need(...TAKES_GOODS_BACK)
    const order = askedOrder(call)
    if (!order.stock_deducted) return // it has been done already, perhaps in another tab
    if (order.return_state === null) refuse(409, 'Посилка цього замовлення не повертається')
    returnByHand(call.store, order, call.at)
  }),
  route(
    'POST /api/orders/:id/customer-return',
    { right: 'orders', body: { ttn: field.cut(60), reason: field.cut(500), now: field.flag().default(false) } },
    (call) => {
      call.need('order_cancel')
      const order = askedOrder(call)
      if (order.customer_return) refuse(409, 'Повернення цього замовлення вже оформлено')
      if (!order.stock_deducted) refuse(409, 'Товар цього замовлення вже на складі')
      const { ttn, reason, now } = call.body
      // It would be found received at once, by the buyer.
      if (ttn && call.store.order.where('ttn', typedTtn(ttn)).length > 0)
        refuse(409, `${ttn} — це накладна, за якою товар їхав до покупця. Вкажіть ту, за якою він повертається`)
      startCustomerReturn(call.store, order, { ttn: ttn || null, reason: reason || null, now }, call.at)
    },
  ),
  route('POST /api/orders/:id/customer-return/receive', { right: 'orders' }, (call) => {
    call.need(...TAKES_GOODS_BACK)
    const order = askedOrder(call)
    if (!order.customer_return) refuse(404, 'Повернення не оформлено')
    receiveCustomerReturn(call.store, order, call.at)
  }),
  route('DELETE /api/orders/:id/customer-return', { right: 'orders' }, (call) => {
    call.need('order_cancel')
    const order = askedOrder(call)
    dropCustomerReturn(call.store, order, call.at)
    if (order.customer_return) logOrder({ ...call, order }, 'повернення від покупця скасовано')
  }),

  route('DELETE /api/manual/orders/:id', { right: 'order_cancel' }, (call) => {
    const order = askedOrder(call)
    if (order.marketplace !== 'manual' && order.marketplace !== 'pos')
      refuse(409, 'Видалити можна лише замовлення свого магазину')
    if (order.fiscal?.fiscal_code || order.fiscal_prepay?.receipt_id)
      refuse(409, 'Замовлення з фіскальним чеком видалити не можна')
    needGoodsAtRest(order)
    deleteOrder(call.store, order, call.at)
  }),
]
