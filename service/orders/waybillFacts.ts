import { orderPhase } from '@/core/vocab/orderPhases'
import { fulfillingShopId } from '@/orders/order'
import { kyivDay } from '../core/days'
import { type Heard, on } from '../core/events'
import { issuerOf } from '../shops/shopFacts'
import { editOrder, type OrderFacts } from './orderFacts'

const hasLeft = (order: OrderFacts) =>
  orderPhase(order) === 'done' || !['created', undefined].includes(order.parcel?.category)

/** Of orders that had left before this was noted, only their number's day is known. */
function knownDay(order: OrderFacts, now: Date) {
  const left = hasLeft(order) ? (order.ttn_created_at ?? order.date_created) : now
  return kyivDay(order.waybill_printed_at ?? left)
}
/** The date of an order's sales waybill: today, while its goods are here. */
export const waybillDay = (order: OrderFacts, now: Date) => order.waybill_day ?? knownDay(order, now)

const wereSold = ({ parcels }: OrderFacts) => parcels.some(({ customer_return }) => customer_return)
/** What has come back is here, whatever its parcel says, and leaves anew. What a buyer has sent back, he had been sold. */
export const isWaybillSettled = (order: OrderFacts) => hasLeft(order) && (order.stock_deducted || wereSold(order))

/**
 * Whenever it is printed, a sales waybill has the day on which its goods left, and names the ФОП as it was then. One that
 * was printed before keeps its own day.
 */
function noteLeaving(
  { store, order: { id }, at }: Pick<Heard<'order.arrived'>, 'store' | 'order' | 'at'>,
  hadLeft = false,
) {
  const order = store.order.get(id)
  if (!order?.stock_deducted || !hasLeft(order)) return
  const { waybill_day, waybill_printed_at, waybill_issuer = issuerOf(store, fulfillingShopId(order)) } = order
  const day = waybill_printed_at
    ? waybill_day
    : (waybill_day ?? (hadLeft ? knownDay(order, new Date(at)) : kyivDay(at)))
  if (day !== waybill_day || waybill_issuer !== order.waybill_issuer)
    editOrder(store, order, { waybill_day: day, waybill_issuer }, at)
}

export const waybillsKeepTheirs = [
  on('order.arrived', (heard) => noteLeaving(heard)),
  on('order.status', (heard) => noteLeaving(heard, hasLeft({ ...heard.order, status: heard.before }))),
  on('order.parcel', (heard) => noteLeaving(heard, hasLeft({ ...heard.order, parcel: heard.before }))),
  on('order.restocked', ({ store, order: { id }, at }) => {
    const order = store.order.get(id)
    // Its goods leave anew, if they do. What a buyer has had and sent back was sold on that day.
    if (!order || wereSold(order) || !(order.waybill_day || order.waybill_issuer)) return
    const waybill_day = order.waybill_printed_at ? order.waybill_day : undefined
    editOrder(store, order, { waybill_day, waybill_issuer: undefined }, at)
  }),
]
