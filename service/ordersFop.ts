import { isCanceledStatus } from '@/core/orderStatuses'
import type { FopRoutingRule } from '@/orders/order'
import { textOf } from './body'
import { addDays, dayStart, kyivDay } from './days'
import type { Store } from './facts'
import { editOrder, fopRules, isFopOpen, ruledShop } from './orderFacts'
import { askedOrder } from './orderIndex'
import { refuse, route } from './route'
import { askedShop } from './shopFacts'

const CONDITIONS = {
  delivery: ['', 'nova_poshta', 'ukrposhta', 'rozetka_delivery', 'other'],
  payment: ['', 'cod', 'online', 'invoice'],
} as const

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

/** Which ФОП ships an order: by rules, or chosen by hand. */
export default [
  route(
    'GET /api/order-fop-rules',
    ({ store }) => ({ items: fopRules(store).map(({ position: _, ...rule }) => rule) }),
    { right: 'orders' },
  ),
  route(
    'POST /api/order-fop-rules',
    (call) => {
      const { store, body, now } = call
      const [delivery, payment] = [textOf(body.delivery), textOf(body.payment)]
      if (!(CONDITIONS.delivery as readonly string[]).includes(delivery)) refuse(422, 'Невідома доставка')
      if (!(CONDITIONS.payment as readonly string[]).includes(payment)) refuse(422, 'Невідома оплата')
      const shop = askedShop(call, Number(call.body.shop_id))
      const position = Math.max(0, ...fopRules(store).map((rule) => rule.position)) + 1
      const rule: FopRoutingRule = {
        id: store.fopRule.nextId(),
        marketplace: textOf(body.marketplace),
        delivery: delivery as FopRoutingRule['delivery'],
        payment: payment as FopRoutingRule['payment'],
        category: textOf(body.category, 80),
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
      const shop = askedShop(call, Number(call.body.shop_id))
      if (!isFopOpen(order)) refuse(409, 'Уже є ТТН або чек: ФОП не змінюється')
      const fulfill_shop_id = shop.id === order.shop_id ? null : shop.id
      editOrder(call.store, order, { fulfill_shop_id, fulfill_manual: true }, call.now.toISOString())
    },
    { right: 'orders' },
  ),
]
