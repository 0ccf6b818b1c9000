import { mayUseShop } from '@/core/access'
import type { FopRoutingRule } from '@/orders/order'
import { field } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import { b2bInvoiceOf, invoiceStatus } from '../payments/invoiceFacts'
import { askedShop, issuerOf } from '../shops/shopFacts'
import { editOrder, fopRules, isFopOpen, routeByRules } from './orderFacts'
import { askedOrder } from './orderIndex'
import { logOrder } from './orderLog'

const NEW_RULE = {
  marketplace: field.text(40).default(''),
  delivery: field.oneOf(['', 'nova_poshta', 'ukrposhta', 'rozetka_delivery', 'other'], 'Невідома доставка').default(''),
  payment: field.oneOf(['', 'cod', 'online', 'invoice'], 'Невідома оплата').default(''),
  category: field.cut(80),
  shop_id: field.id(),
}

/** The rules of a ФОП that is closed to a member do not exist for them. */
const ownRules = ({ store, user }: RouteCall) => fopRules(store).filter(({ shop_id }) => mayUseShop(user, shop_id))
const askedRule = (call: RouteCall) =>
  ownRules(call).find(({ id }) => id === Number(call.params.id)) ?? refuse(404, 'Правило не знайдено')

/** Which ФОП ships an order: by rules, or chosen by hand. */
export default [
  route('GET /api/order-fop-rules', { right: 'orders' }, (call): { items: FopRoutingRule[] } => ({
    items: ownRules(call).map(({ position: _, ...rule }) => rule),
  })),
  route('POST /api/order-fop-rules', { right: 'settings', body: NEW_RULE }, (call): FopRoutingRule => {
    const { store, body, now } = call
    const rule = { ...body, id: store.fopRule.nextId(), shop_id: askedShop(call, body.shop_id).id }
    const position = Math.max(0, ...fopRules(store).map((one) => one.position)) + 1
    store.fopRule.put({ ...rule, position })
    routeByRules(store, now)
    return rule
  }),
  route('POST /api/order-fop-rules/:id/up', { right: 'settings' }, (call) => {
    const { store, now } = call
    const rule = askedRule(call)
    const above = ownRules(call).findLast(({ position }) => position < rule.position)
    if (!above) return
    store.fopRule.put({ ...rule, position: above.position })
    store.fopRule.put({ ...above, position: rule.position })
    routeByRules(store, now)
  }),
  route('DELETE /api/order-fop-rules/:id', { right: 'settings' }, (call) => {
    call.store.fopRule.remove(askedRule(call).id)
    routeByRules(call.store, call.now)
  }),
  route('PATCH /api/orders/:id/fulfill-shop', { right: 'orders', body: { shop_id: field.id() } }, (call) => {
    const order = askedOrder(call)
    const shop = askedShop(call, call.body.shop_id)
    if (!isFopOpen(order)) refuse(409, 'Уже є ТТН або чек: ФОП не змінюється')
    const invoice = b2bInvoiceOf(call.store, order)
    if (invoice && invoice.shop_id !== shop.id && invoiceStatus(call.store, invoice, call.at) === 'paid')
      refuse(409, 'Фірма вже заплатила ФОПу, який виписав рахунок: видаткова й дохід теж мають бути його')
    const fulfill_shop_id = shop.id === order.shop_id ? null : shop.id
    const waybill_issuer = order.waybill_issuer && issuerOf(call.store, shop.id)
    editOrder(call.store, order, { fulfill_shop_id, fulfill_manual: true, waybill_issuer }, call.at)
    if (fulfill_shop_id !== order.fulfill_shop_id) logOrder({ ...call, order }, `відправляє ФОП «${shop.name}»`)
  }),
]
