import { awaitedPress } from '@/dropship/dropper'
import { file } from '../core/answers'
import { later, shownDay } from '../core/days'
import { field } from '../core/fields'
import { playedAnswer } from '../core/played'
import { publishCode, withdrawCodesTo } from '../core/publicCodes'
import { type RouteCall, refuse, route } from '../core/route'
import { addPickLink } from '../orders/pickLinkFacts'
import { labelsPdf } from '../waybills/labelsPdf'
import { orderRecord } from './dropperOrder'
import { tellDropper } from './linkFacts'
import { confirmOrder, deleteOrder } from './orderFacts'
import { moveParcel, setSupplierFault, takeBack } from './parcelFacts'
import { logDropship, maySeeOrder, shippingOf } from './shipper'

declare module '../core/publicCodes' {
  interface PublicCodes {
    /** A label opens in a tab of its own, which sends no header. */
    dropperLabel: number
  }
}
const PRINTABLE_MS = 10 * 60_000

const shownOrder = (call: RouteCall, id: number) => {
  const order = call.store.dropperOrder.get(id)
  return order && maySeeOrder(call, order) ? order : undefined
}
const askedOrder = (call: RouteCall) =>
  shownOrder(call, Number(call.params.id)) ?? refuse(404, 'Замовлення не знайдено')

export default [
  route('GET /api/dropper-orders/pending-count', { right: 'member' }, (call) => {
    const waiting = call.store.dropperOrder
      .all()
      .filter((order) => awaitedPress(order) && order.delivery_state !== 'refused')
    return { pending: waiting.filter((order) => maySeeOrder(call, order)).length }
  }),
  route('POST /api/dropper-orders/:id/confirm', { right: 'orders' }, (call) => {
    call.need('ttn')
    const asked = askedOrder(call)
    const order = confirmOrder(call.store, asked, call.at)
    if (!asked.owner_confirmed)
      logDropship(call, shippingOf(order), `Підтверджено оплату замовлення дропера №${order.id}`)
    return playedAnswer(orderRecord(order), order.recipient_name)
  }),
  route('POST /api/dropper-orders/:id/supplier-fault', { right: 'orders', body: { value: field.flag() } }, (call) => {
    call.need('order_status')
    const order = askedOrder(call)
    if (order.ship_mode !== 'seller' || order.delivery_state !== 'refused')
      refuse(409, 'За це замовлення з дропера нічого не утримують')
    setSupplierFault(call.store, order, call.body.value, call.at)
  }),
  route('POST /api/dropper-orders/:id/take-back', { right: 'orders' }, (call) => {
    call.need('order_cancel')
    const order = askedOrder(call)
    if (order.delivery_state !== 'refused') refuse(409, 'Від цієї посилки покупець не відмовлявся')
    if (order.ship_mode === 'seller' && !order.is_awaited) refuse(409, 'Ця посилка повертається на склад сама')
    takeBack(call.store, order, call.at)
    logDropship(call, shippingOf(order), `Товар замовлення дропера №${order.id} повернувся на склад`)
  }),
  route('DELETE /api/dropper-orders/:id', { right: 'orders' }, (call) => {
    call.need('order_cancel')
    const order = askedOrder(call)
    if (order.ship_mode === 'seller' && order.delivery_state === 'in_transit')
      refuse(409, 'Посилка ще в перевізника: видаліть замовлення, коли її заберуть або повернуть')
    deleteOrder(call.store, order, call.at)
    tellDropper(call.store, order.link, `Замовлення №${order.id}: постачальник його видалив.`, call.at)
    logDropship(call, shippingOf(order), `Видалено замовлення дропера №${order.id}`)
  }),
  route('POST /api/dropper-orders/track', { right: 'orders' }, (call) => {
    const { store, at } = call
    for (const order of store.dropperOrder.where('is_moving', true))
      if (maySeeOrder(call, order)) moveParcel(store, order, at)
  }),
  route('POST /api/dropper-orders/pick-link', { right: 'orders', body: { ids: field.list(field.id()) } }, (call) => {
    const ids = [...new Set(call.body.ids)].filter((id) => shownOrder(call, id)?.ttn_number)
    if (ids.length === 0) refuse(422, 'Серед обраних замовлень немає жодного з ТТН')
    return { url: `/pick/${addPickLink(call.store, { orders: [], dropper_orders: ids }, call.now).code}` }
  }),

  route('GET /api/dropper-orders/:id/print-url', { right: 'orders' }, (call) => {
    const { store, now } = call
    const order = askedOrder(call)
    if (!order.ttn_number) refuse(409, 'Замовлення ще не має ТТН')
    if (!order.waybill) refuse(409, 'Цю ТТН дропер виписав у своєму кабінеті: попросіть у нього етикетку')
    store.dropperOrder.put({ ...order, printable_until: later(now, PRINTABLE_MS) })
    withdrawCodesTo(store, 'dropperLabel', order.id)
    return { url: `/api/dropper-labels/${publishCode(store, 'dropperLabel', order.id)}` }
  }),
  route('GET /api/dropper-labels/:code', { right: 'public' }, ({ openCode, params, at }) => {
    const opened = openCode('dropperLabel', params.code)
    const { waybill, printable_until = '' } = opened?.store.dropperOrder.get(opened.target) ?? {}
    if (!waybill || printable_until < at) return refuse(404, 'Посилання застаріло. Натисніть «Друк ТТН» ще раз')
    const bytes = () => labelsPdf([{ ...waybill, day: shownDay(waybill.created_at) }])
    return file({ name: `np-ttn-${waybill.number}.pdf`, type: 'application/pdf', bytes, isInline: true })
  }),
]
