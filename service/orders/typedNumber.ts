import { typeLabel } from '@/core/vocab/carriers'
import type { Store } from '../core/facts'
import { refuse } from '../core/refusal'
import { attachWaybill, editOrder, type OrderFacts } from './orderFacts'

interface TypedNumber {
  ttn: string
  delivery_type: string
}

/** A number that was made elsewhere. The order's own one is the same parcel, which goes on its way. */
export function typeNumber(store: Store, order: OrderFacts, typed: TypedNumber, at: string): OrderFacts {
  const { ttn, delivery_type } = typed
  if (!/^[\w-]{5,40}$/.test(ttn)) refuse(422, 'Номер ТТН має лише літери, цифри й дефіс, від 5 знаків')
  const owner = store.order.where('ttn', ttn).find((one) => one.id !== order.id)
  if (owner) refuse(409, `ТТН ${ttn} вже має замовлення #${owner.order_id}`)
  const isProm = order.marketplace === 'prom'
  // What the buyer has chosen stays: the next parcel goes by it, should this number be taken away.
  const provider = order.delivery_provider || (isProm && typeLabel(delivery_type)) || ''
  if (ttn !== order.ttn) return attachWaybill(store, order, { ttn, delivery_type, provider }, at)
  // Only Prom's sellers choose the carrier.
  return isProm ? editOrder(store, order, { ttn_delivery_type: delivery_type, delivery_provider: provider }, at) : order
}
