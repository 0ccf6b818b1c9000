import { orderPhase } from '@/core/vocab/orderPhases'
import { fulfillingShopId } from '@/orders/order'
import { kyivDay } from '../core/days'
import { type Heard, on } from '../core/events'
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

/** Whenever it is printed, a sales waybill has the day on which its goods left. One that was printed before keeps its own. */
function noteDay(
  { store, order: { id }, at }: Pick<Heard<'order.arrived'>, 'store' | 'order' | 'at'>,
  hadLeft = false,
) {
  const order = store.order.get(id)
  // What has come back is here, whatever its parcel says, and leaves anew.
  if (order?.stock_deducted && hasLeft(order) && !order.waybill_day && !order.waybill_printed_at)
    editOrder(store, order, { waybill_day: hadLeft ? knownDay(order, new Date(at)) : kyivDay(at) }, at)
}

export const waybillsKeepTheirs = [
  on('order.arrived', (heard) => noteDay(heard)),
  on('order.status', (heard) => noteDay(heard, hasLeft({ ...heard.order, status: heard.before }))),
  on('order.parcel', (heard) => noteDay(heard, hasLeft({ ...heard.order, parcel: heard.before }))),
  on('order.restocked', ({ store, order: { id }, at }) => {
    const order = store.order.get(id)
    // Its goods leave anew, if they do. What a buyer has had and sent back was sold on that day.
    const wereSold = order?.parcels.some(({ customer_return }) => customer_return)
    if (order?.waybill_day && !order.waybill_printed_at && !wereSold)
      editOrder(store, order, { waybill_day: undefined, waybill_issuer: undefined }, at)
  }),
  on('shop.renamed', ({ store, shop_id, former }) => {
    const isMade = (order: OrderFacts) => order.waybill_day || order.waybill_printed_at || hasLeft(order)
    for (const order of store.order.all())
      if (fulfillingShopId(order) === shop_id && isMade(order) && !order.waybill_issuer)
        store.order.put({ ...order, waybill_issuer: former })
  }),
]
