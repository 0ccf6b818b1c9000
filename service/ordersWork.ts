import { isCanceledStatus } from '@/core/orderStatuses'
import { type FopRoutingRule, paymentKind } from '@/orders/order'
import { addDays, dayStart, kyivDay } from './days'
import type { Store } from './facts'
import {
  changeQuantities,
  deleteOrder,
  editOrder,
  fopRules,
  isFopOpen,
  linkLine,
  type OrderFacts,
  receiveCustomerReturn,
  returnByHand,
  ruledShop,
  startCustomerReturn,
} from './orderFacts'
import { askedOrder, findOrder, mayUseShop } from './orderViews'
import { type RouteCall, refuse, route } from './route'
import { shopOf } from './shops'

// Packing ----------------------------------------------------------------------------------------------------------------

const pack = (isPacked: boolean) => (call: RouteCall<unknown>) => {
  const order = askedOrder(call)
  if (Boolean(order.packed_at) === isPacked) return { ok: true, packed_at: order.packed_at }
  const packed_at = isPacked ? call.now.toISOString() : null
  editOrder(call.store, order, { packed_at }, call.now.toISOString())
  return { ok: true, packed_at }
}

const MOST_AT_ONCE = 500
/** What a bulk action was asked for; a part of it would look like the whole. */
export function bulkList(asked: unknown): unknown[] {
  if (!Array.isArray(asked) || asked.length === 0) return refuse(422, 'Не обрано жодного замовлення')
  if (asked.length > MOST_AT_ONCE) refuse(422, `Обрано ${asked.length} замовлень, а за раз можна до ${MOST_AT_ONCE}`)
  return asked
}

/** The orders that a list of references names and that this person may touch. */
export function askedOrders({ store, user }: Pick<RouteCall<unknown>, 'store' | 'user'>, refs: unknown): OrderFacts[] {
  const found = new Map<number, OrderFacts>()
  for (const ref of bulkList(refs)) {
    const order = findOrder(store, String((ref as { id?: unknown } | null)?.id))
    if (order && mayUseShop(user, order.shop_id)) found.set(order.id, order)
  }
  return [...found.values()]
}

// The ФОП that ships -------------------------------------------------------------------------------------------------------

const CONDITIONS = {
  delivery: ['', 'nova_poshta', 'ukrposhta', 'rozetka_delivery', 'other'],
  payment: ['', 'cod', 'online', 'invoice'],
} as const

/** The ФОП that a request names, for this person. */
function askedFop({ store, user, body }: Pick<RouteCall<Record<string, unknown>>, 'store' | 'user' | 'body'>) {
  const shop = shopOf(store, Number(body.shop_id))
  return shop && mayUseShop(user, shop.id) ? shop : refuse(404, 'ФОП не знайдено')
}

/** Rules choose anew for the orders of two weeks that are still open to them. */
function routeAgain(store: Store, now: Date) {
  const since = dayStart(addDays(kyivDay(now), -14))
  for (const order of store.order.all()) {
    if (order.date_created < since || order.fulfill_manual || !isFopOpen(order) || isCanceledStatus(order.status))
      continue
    const fulfill_shop_id = ruledShop(store, order)
    if (fulfill_shop_id !== order.fulfill_shop_id) editOrder(store, order, { fulfill_shop_id }, now.toISOString())
  }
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
      const at = call.now.toISOString()
      const isPacked = call.body.packed !== false
      const changed = askedOrders(call, call.body.orders).filter((order) => Boolean(order.packed_at) !== isPacked)
      for (const order of changed) editOrder(call.store, order, { packed_at: isPacked ? at : null }, at)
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

  route(
    'GET /api/order-fop-rules',
    ({ store }) => ({ items: fopRules(store).map(({ position: _, ...rule }) => rule) }),
    {
      right: 'orders',
    },
  ),
  route(
    'POST /api/order-fop-rules',
    (call) => {
      const { store, body, now } = call
      const text = (name: string) => (typeof body[name] === 'string' ? body[name].trim() : '')
      const { delivery, payment } = { delivery: text('delivery'), payment: text('payment') }
      if (!(CONDITIONS.delivery as readonly string[]).includes(delivery)) refuse(422, 'Невідома доставка')
      if (!(CONDITIONS.payment as readonly string[]).includes(payment)) refuse(422, 'Невідома оплата')
      const shop = askedFop(call)
      const position = Math.max(0, ...fopRules(store).map((rule) => rule.position)) + 1
      const rule: FopRoutingRule = {
        id: store.fopRule.nextId(),
        marketplace: text('marketplace'),
        delivery: delivery as FopRoutingRule['delivery'],
        payment: payment as FopRoutingRule['payment'],
        category: text('category').slice(0, 80),
        shop_id: shop.id,
      }
      store.fopRule.put({ ...rule, position })
      routeAgain(store, now)
      return rule
    },
    { right: 'orders' },
  ),
  route(
    'POST /api/order-fop-rules/:id/up',
    ({ store, params, now }) => {
      const rules = fopRules(store)
      const index = rules.findIndex(({ id }) => id === Number(params.id))
      const [above, rule] = [rules[index - 1], rules[index]]
      if (!rule) refuse(404, 'Правило не знайдено')
      if (!above || !rule) return
      store.fopRule.put({ ...rule, position: above.position })
      store.fopRule.put({ ...above, position: rule.position })
      routeAgain(store, now)
    },
    { right: 'orders' },
  ),
  route(
    'DELETE /api/order-fop-rules/:id',
    ({ store, params, now }) => {
      if (!store.fopRule.get(Number(params.id))) refuse(404, 'Правило не знайдено')
      store.fopRule.remove(Number(params.id))
      routeAgain(store, now)
    },
    { right: 'orders' },
  ),
  route(
    'PATCH /api/orders/:id/fulfill-shop',
    (call) => {
      const order = askedOrder(call)
      const shop = askedFop(call)
      if (!isFopOpen(order)) refuse(409, 'Уже є ТТН або чек: ФОП не змінюється')
      const fulfill_shop_id = shop.id === order.shop_id ? null : shop.id
      editOrder(call.store, order, { fulfill_shop_id, fulfill_manual: true }, call.now.toISOString())
    },
    { right: 'orders' },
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
      const text = (value: unknown, most: number) =>
        typeof value === 'string' && value.trim() ? value.trim().slice(0, most) : null
      const { ttn, reason, now } = call.body
      startCustomerReturn(
        call.store,
        order,
        { ttn: text(ttn, 60), reason: text(reason, 500), now: now === true },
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
