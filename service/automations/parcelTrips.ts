import { orderPhase } from '@/core/vocab/orderPhases'
import { paymentKind } from '@/core/vocab/payments'
import { addDays, kyivDay, later } from '../core/days'
import { on } from '../core/events'
import type { Store } from '../core/facts'
import { hasWord } from '../core/played'
import { changeStatus, markPaid, type OrderFacts, trackParcel, trackReturn } from '../orders/orderFacts'

/** The played carrier's way with a waybill that was made here. */
export interface ParcelTripFacts {
  /** The order's. */
  id: number
  ttn: string
  is_moving: boolean
  next_at: string
}
declare module '../core/facts' {
  interface Facts {
    parcelTrip: ParcelTripFacts
  }
}

const LEG_MS = 2 * 60_000

export const tripListeners = [
  on('waybill.made', ({ store, order, at, isReplay }) => {
    if (!isReplay) store.parcelTrip.put({ id: order.id, ttn: order.ttn, is_moving: false, next_at: at })
  }),
  on('label.printed', ({ store, order, at }) => {
    const trip = store.parcelTrip.get(order.id)
    if (trip && !trip.is_moving) store.parcelTrip.put({ ...trip, is_moving: true, next_at: later(at, LEG_MS) })
  }),
]

function handOut(store: Store, order: OrderFacts, at: string) {
  const taken = trackParcel(store, order, { category: 'delivered', label: 'Відправлення отримано', actual_at: at }, at)
  if (paymentKind(order.payment_option_name) === 'cod') markPaid(store, taken, true, at)
}

/** Answers whether the parcel has further to go. */
function goOneLeg(store: Store, order: OrderFacts, at: string): boolean {
  const tell = (news: Parameters<typeof trackParcel>[2]) => Boolean(trackParcel(store, order, news, at))
  switch (order.parcel?.category) {
    case 'created':
      // The goods of a cancelled order are back on the shelf: nobody has brought them to the carrier.
      return order.stock_deducted && tell({ category: 'in_transit', label: 'Відправлення прямує до одержувача' })
    case 'in_transit':
      return tell({ category: 'arrived', label: 'Прибув у відділення', paid_from: addDays(kyivDay(at), 7) })
    case 'arrived':
      if (hasWord('comesback', order.crm_note)) return tell({ category: 'refused', label: 'Відмова від отримання' })
      if (!hasWord('uncollected', order.crm_note)) handOut(store, order, at)
      return false
    case 'refused':
      return tell({ category: 'returned', label: 'Повертається відправнику' })
    case 'returned':
      trackReturn(store, order, 'received_back', at, store.shop.get(order.shop_id)?.defer_stock_return_until_delivered)
      return false
    default:
      return false
  }
}

/** The marketplaces that follow a parcel themselves. At Prom and in own orders the status is the seller's to change. */
const TRACKED_STATUSES: Record<string, Record<string, string | number>> = {
  rozetka: { in_transit: 4, arrived: 5, delivered: 6, refused: 12 },
  epicentr: { in_transit: 'sent', arrived: 'delivered', delivered: 'completed', refused: 'returned' },
  kasta: { in_transit: 'SentToDelivery', arrived: 'AtLocation', delivered: 'Delivered', refused: 'Returned' },
}

function followParcel(store: Store, { id, next_at }: ParcelTripFacts) {
  const order = store.order.get(id)
  // An order that was ended meanwhile stays so, and goods that never left stay on the shelf.
  if (!order || ['done', 'canceled'].includes(orderPhase(order))) return
  const status = TRACKED_STATUSES[order.marketplace]?.[order.parcel?.category ?? '']
  if (status) changeStatus(store, order, status, next_at)
}

export function moveParcel(store: Store, trip: ParcelTripFacts) {
  const order = store.order.get(trip.id)
  if (order?.ttn !== trip.ttn) return store.parcelTrip.remove(trip.id)
  const goesOn = goOneLeg(store, order, trip.next_at)
  followParcel(store, trip)
  if (goesOn) store.parcelTrip.put({ ...trip, next_at: later(trip.next_at, LEG_MS) })
  else store.parcelTrip.remove(trip.id)
}
