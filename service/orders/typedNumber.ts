import { normalizePhoneUa } from '@/core/format'
import { CARRIERS, carrierOfNumber, typeLabel } from '@/core/vocab/carriers'
import { parcelRecipient } from '@/orders/order'
import type { Store } from '../core/facts'
import { refuse } from '../core/refusal'
import { receiveCollected } from '../payments/incomingMoney'
import { attachWaybill, type OrderFacts, saveParcel } from './orderFacts'

/** One buyer's orders may go in one parcel, until it has arrived. */
function mayShare(owner: OrderFacts, order: OrderFacts): boolean {
  const [phone, another] = [owner, order].map((one) => normalizePhoneUa(parcelRecipient(one).phone))
  return phone === another && phone !== '' && ['created', 'in_transit'].includes(owner.parcel?.category ?? '')
}

interface TypedNumber {
  ttn: string
  delivery_type: string
}

/** Only Prom's sellers choose the carrier: of all others the client says Nova Poshta. */
function typeOf(order: OrderFacts, { ttn, delivery_type }: TypedNumber): string {
  if (order.marketplace === 'prom' || delivery_type !== CARRIERS.nova_poshta.type) return delivery_type
  const carrier = carrierOfNumber(ttn, order)
  return carrier === 'other' ? delivery_type : CARRIERS[carrier].type
}

/** A number that was made elsewhere. The order's own one is the same parcel, which goes on its way. */
export function typeNumber(store: Store, order: OrderFacts, typed: TypedNumber, at: string): OrderFacts {
  const { ttn } = typed
  const delivery_type = typeOf(order, typed)
  if (!/^[\w-]{5,40}$/.test(ttn)) refuse(422, 'Номер ТТН має лише літери, цифри й дефіс, від 5 знаків')
  const inside = store.order.where('ttn', ttn).filter(({ id }) => id !== order.id)
  const owner = inside.find(({ parcel_of }) => !parcel_of) ?? inside[0]
  if (owner && !mayShare(owner, order)) refuse(409, `ТТН ${ttn} вже має замовлення #${owner.order_id}`)
  const isProm = order.marketplace === 'prom'
  // What the buyer has chosen stays: the next parcel goes by it, should this number be taken away.
  const provider = order.delivery_provider || (isProm && typeLabel(delivery_type)) || ''
  if (ttn !== order.ttn) {
    // A second label of one parcel would be a second parcel.
    const { parcel, ttn_printed, delivery_cost, is_delivery_paid_by_seller } = owner ?? {}
    const joined = { parcel_of: owner?.id, parcel, ttn_printed, delivery_cost, is_delivery_paid_by_seller }
    const sent = attachWaybill(store, order, { ttn, delivery_type, provider, ...joined }, at)
    // It was right after all: what its carrier had collected went with the number, and is back with it.
    const isMissing = sent.parcel?.category === 'delivered' && !sent.money.some(({ of }) => of === ttn)
    return isMissing ? receiveCollected(store, sent, at) : sent
  }
  const news = { ttn_delivery_type: delivery_type }
  return isProm ? saveParcel(store, order, news, at, { delivery_provider: provider }) : order
}
