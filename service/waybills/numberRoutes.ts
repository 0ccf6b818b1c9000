import { CARRIERS } from '@/core/vocab/carriers'
import { field } from '../core/fields'
import { route } from '../core/route'
import { removeWaybill } from '../orders/orderFacts'
import { askedOrder } from '../orders/orderIndex'
import { typeNumber } from '../orders/typedNumber'
import { isTtnShared } from './collectedSum'
import { parcelOf } from './parcel'

export default [
  route('GET /api/orders/:id/parcel', { right: ['orders', 'ttn'] }, (call) => parcelOf(call.store, askedOrder(call))),

  /** A number that was made elsewhere. */
  route(
    'PATCH /api/orders/:id/ttn',
    { right: 'ttn', body: { ttn: field.text().default(''), delivery_type: field.text(40).default('nova_poshta') } },
    (call) => {
      typeNumber(call.store, askedOrder(call), call.body, call.at)
    },
  ),
  route('DELETE /api/orders/:id/ttn', { right: 'ttn' }, (call) => {
    const { store } = call
    const order = askedOrder(call)
    if (!order.ttn) return { ok: true } // somebody was faster
    const isHandedOver = order.parcel !== null && order.parcel.category !== 'created'
    const isShared = isTtnShared(store, order)
    const isNp = order.ttn_delivery_type === CARRIERS.nova_poshta.type
    if (!isHandedOver && !isShared) for (const kept of [store.npWaybill, store.carrierWaybill]) kept.remove(order.ttn)
    removeWaybill(store, order, call.at)
    return isNp && isHandedOver ? { ok: true, np_note: 'відправлення вже передано Новій Пошті' } : { ok: true }
  }),
]
