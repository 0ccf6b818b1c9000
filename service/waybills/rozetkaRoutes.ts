import { mayUseShop } from '@/core/access'
import { isRozetkaWaybill } from '@/orders/order'
import type { RzdSettings } from '@/waybills/waybillsContract'
import { field, type Input } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import type { OrderFacts } from '../orders/orderFacts'
import { askedOrder, findOrder } from '../orders/orderIndex'
import { askedShop, inForce, shopOf } from '../shops/shopFacts'
import { NAME, NEW_WAYBILL, needToken, partyOf, requestRzdWaybill, senderOf } from './rozetkaWaybill'
import { carrierAnswer, labelOfOrder, labelsFile } from './sendingChecks'

const OF_SHOP = { shop_id: field.id().optional() }

function createWaybill(call: RouteCall<Input<typeof NEW_WAYBILL>>) {
  const order = askedOrder(call, call.body.order_pk)
  return carrierAnswer(order, requestRzdWaybill(call.store, order, call.body, call.now))
}

/** All numbers by which Rozetka knows the order's parcel; Prom sends its own with the order. */
const numbersOf = (order: OrderFacts) => [
  isRozetkaWaybill(order) && order.ttn,
  order.raw.rz_delivery_state?.ttn,
  ...(order.raw.invoices ?? []).map(({ number }) => number),
]
function knownWaybills({ store, query, user }: RouteCall<unknown, Input<typeof OF_SHOP>>, numbers: readonly string[]) {
  const shop = query.shop_id
  return numbers.map((ttn) => {
    const order = store.order.all().find((one) => numbersOf(one).includes(ttn))
    const isKnown = order && mayUseShop(user, order.shop_id) && (!shop || order.shop_id === shop)
    return { ttn, order: isKnown ? order : undefined }
  })
}
function labels(call: RouteCall<unknown, Input<typeof OF_SHOP>>, numbers: readonly string[]) {
  const found = knownWaybills(call, numbers)
  const unknown = found.filter(({ order }) => !order).map(({ ttn }) => `не знайдено: ${ttn}`)
  if (unknown.length > 0) refuse(404, `${NAME}: ${unknown.join('; ')}`)
  const orders = found.flatMap(({ order, ttn }) => (order ? [{ ...order, ttn }] : []))
  return labelsFile(call, orders, (order) => {
    const shop = shopOf(call.store, order.shop_id)
    return labelOfOrder(order, NAME, partyOf(shop && senderOf(shop)))
  })
}

export default [
  route('GET /api/rz-delivery/settings', { right: ['orders', 'ttn'], query: OF_SHOP }, (call): RzdSettings => {
    const shop = inForce(call.store, askedShop(call, call.query.shop_id))
    needToken(shop)
    const sender = senderOf(shop)
    return sender ? { success: true, content: { sender } } : { success: false, content: {} }
  }),
  route('POST /api/rz-delivery/ttn/create', { right: 'ttn', body: NEW_WAYBILL }, createWaybill),
  route('GET /api/rz-delivery/ttn/poll/:id', { right: 'ttn' }, ({ store, params, user }) => {
    const order = findOrder(store, params.id ?? '')
    if (!order || !mayUseShop(user, order.shop_id)) return refuse(404, 'Замовлення не знайдено')
    return order.ttn ? { ready: true, ttn: order.ttn } : { ready: false, ttn: null }
  }),
  route('GET /api/rz-delivery/ttn/:number/label', { right: ['orders', 'ttn'], query: OF_SHOP }, (call) =>
    labels(call, [call.params.number ?? '']),
  ),
  route(
    'POST /api/rz-delivery/labels/batch',
    { right: ['orders', 'ttn'], query: OF_SHOP, body: field.list(field.text(60), 500) },
    (call) => {
      const numbers = [...new Set(call.body)]
      return numbers.length > 0 ? labels(call, numbers) : refuse(422, 'Не обрано жодної ТТН')
    },
  ),
  route('POST /api/shops/:id/rzd-insure', { right: 'ttn', body: { enabled: field.flag().default(false) } }, (call) => {
    call.store.shop.put({ ...askedShop(call), rzd_always_insure: call.body.enabled })
  }),
]
