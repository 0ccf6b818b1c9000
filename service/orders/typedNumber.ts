import { normalizePhoneUa } from '@/core/format'
import { CARRIERS, carrierOfNumber, typeLabel } from '@/core/vocab/carriers'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { parcelRecipient } from '@/orders/order'
import type { Store } from '../core/facts'
import { rounded, sumOf } from '../core/money'
import { refuse } from '../core/refusal'
import { creditLeftOut, receiveCollected } from '../payments/incomingMoney'
import { attachWaybill, type OrderFacts, saveParcel } from './orderFacts'
import type { Money, MoneyFacts } from './orderMoney'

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

/**
 * Another order joins the parcel. What was typed beyond the owner's own price may be what this one had to pay by then: that
 * is its own from now on, whether it stays or not.
 */
function leaveShare(store: Store, owner: OrderFacts, joining: OrderFacts, at: string) {
  const { payment_option_name, amount_total, money, date_created } = joining
  const { typed, collected = 0 } = owner
  const more = typed ? typed.sum - typed.owed : 0
  // Who has paid that already, has bought the owner's goods for it.
  const isPaid = owner.payment_status === 'paid' && typed?.price === owner.amount_total
  if (!typed || more <= 0 || isPaid || !isCashOnDelivery(payment_option_name)) return
  const madeAt = owner.ttn_created_at ?? ''
  const dueBeside = (came: Money) => Math.max(0, Math.round(amount_total - sumOf(came, ({ sum }) => sum)))
  // A transfer may have been credited long after it came, and what was noted by hand too.
  const cameAt = (one: MoneyFacts) => store.bankIncoming.get(String(one.of))?.at ?? one.at
  const before = money.filter((one) => cameAt(one) <= madeAt)
  const most = dueBeside(before)
  const least = dueBeside(money.filter((one) => ['typed', 'receipt'].includes(one.by) || before.includes(one)))
  // Whoever buys several things at once is given a discount on all of them: that is the owner's. Where the sum lacks more
  // than a discount, or the order came later, it was not meant for this one.
  const isMeant = date_created <= madeAt && least - more < typed.owed / 2
  const share = isMeant ? Math.min(most, Math.max(least, more)) : Math.min(more, most)
  const left = { ...typed, sum: typed.sum - share, price: typed.price && rounded(typed.price - share) }
  saveParcel(store, owner, { collected: collected - share, typed: share === more ? undefined : left }, at)
}

/** A number that was made elsewhere. The order's own one is the same parcel, which goes on its way. */
export function typeNumber(store: Store, asked: OrderFacts, typed: TypedNumber, at: string): OrderFacts {
  const { ttn } = typed
  const delivery_type = typeOf(asked, typed)
  if (!/^[\w-]{5,40}$/.test(ttn)) refuse(422, 'Номер ТТН має лише літери, цифри й дефіс, від 5 знаків')
  const inside = store.order.where('ttn', ttn).filter(({ id }) => id !== asked.id)
  const owner = inside.find(({ parcel_of }) => !parcel_of) ?? inside[0]
  if (owner && !mayShare(owner, asked)) refuse(409, `ТТН ${ttn} вже має замовлення #${owner.order_id}`)
  const order = owner && ttn !== asked.ttn ? creditLeftOut(store, owner, asked, at) : asked
  const isProm = order.marketplace === 'prom'
  // What the buyer has chosen stays: the next parcel goes by it, should this number be taken away.
  const provider = order.delivery_provider || (isProm && typeLabel(delivery_type)) || ''
  if (ttn !== order.ttn) {
    if (owner) leaveShare(store, owner, order, at)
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
