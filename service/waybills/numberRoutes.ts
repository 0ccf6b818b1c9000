import { CARRIERS, typeLabel } from '@/core/vocab/carriers'
import { field } from '../core/fields'
import { refuse, route } from '../core/route'
import { attachWaybill, editOrder, removeWaybill } from '../orders/orderFacts'
import { askedOrder } from '../orders/orderIndex'
import { parcelOf } from './parcel'

export default [
  route('GET /api/orders/:id/parcel', { right: ['orders', 'ttn'] }, (call) => parcelOf(call.store, askedOrder(call))),

  /** A number that was made elsewhere. */
  route(
    'PATCH /api/orders/:id/ttn',
    { right: 'ttn', body: { ttn: field.text().default(''), delivery_type: field.text(40).default('nova_poshta') } },
    (call) => {
      const order = askedOrder(call)
      const { ttn, delivery_type } = call.body
      if (!/^[\w-]{5,40}$/.test(ttn)) refuse(422, 'Номер ТТН має лише літери, цифри й дефіс, від 5 знаків')
      const owner = call.store.order.where('ttn', ttn).find((one) => one.id !== order.id)
      if (owner) refuse(409, `ТТН ${ttn} вже має замовлення #${owner.order_id}`)
      const isProm = order.marketplace === 'prom'
      const provider = (isProm && typeLabel(delivery_type)) || order.delivery_provider
      if (ttn !== order.ttn) attachWaybill(call.store, order, { ttn, delivery_type, provider }, call.at)
      // The same parcel goes on its way; only Prom's sellers choose its carrier.
      else if (isProm)
        editOrder(call.store, order, { ttn_delivery_type: delivery_type, delivery_provider: provider }, call.at)
    },
  ),
  route('DELETE /api/orders/:id/ttn', { right: 'ttn' }, (call) => {
    const { store } = call
    const order = askedOrder(call)
    if (!order.ttn) return { ok: true } // somebody was faster
    const isHandedOver = order.parcel !== null && order.parcel.category !== 'created'
    const isNp = order.ttn_delivery_type === CARRIERS.nova_poshta.type
    if (!isHandedOver) for (const kept of [store.npWaybill, store.carrierWaybill]) kept.remove(order.ttn)
    removeWaybill(store, order, call.at)
    return isNp && isHandedOver ? { ok: true, np_note: 'відправлення вже передано Новій Пошті' } : { ok: true }
  }),
]
