import { entryOf } from '@/core/collections'
import type { MarketKey } from '@/core/vocab/channels'
import { orderPhase } from '@/core/vocab/orderPhases'
import { addDays, DAY, kyivDay, kyivHour, later } from '../core/days'
import { on } from '../core/events'
import type { Store } from '../core/facts'
import { hasWord } from '../core/played'
import { isRefused } from '../orders/orderEconomics'
import {
  changeStatus,
  type OrderFacts,
  receiveCustomerReturn,
  trackCustomerReturn,
  trackParcel,
  trackReturn,
} from '../orders/orderFacts'
import { receiveCollected } from '../payments/incomingMoney'
import { tellingShop } from '../shops/cabinets'
import { disconnectedText, shippingShop } from '../shops/shopFacts'
import { ordersIn } from '../waybills/collectedSum'
import { leaveMoneyBack } from './moneyNews'

/** The played carrier's way with a parcel. It ends where the parcel does: at the buyer, or back at the seller. */
interface ParcelTripFacts {
  /** The order's. */
  id: number
  ttn: string
  is_moving: boolean
  next_at: string
  /** At a real carrier's pace: its waybill was not made here, so nobody sits and waits for it. */
  is_slow?: boolean
}
declare module '../core/facts' {
  interface Facts {
    parcelTrip: ParcelTripFacts
    /** There once somebody has marked a parcel as packed: from then on the carrier takes no other along. */
    packsParcels: { id: number }
  }
}

const LEG_MS = 2 * 60_000
const legMs = ({ is_slow }: Pick<ParcelTripFacts, 'is_slow'>) => (is_slow ? DAY : LEG_MS)
/** After the first day of paid storage. */
const DAYS_AT_BRANCH = 7
const OPENS = 9

/** One number is one box: it goes once all of its orders are in it. */
const isToPack = (store: Store, { ttn, parcel }: OrderFacts) =>
  parcel?.category === 'created' &&
  store.packsParcels.get(1) !== undefined &&
  ordersIn(store, ttn).some(({ packed_at }) => packed_at === null)
function setOff(store: Store, { id }: OrderFacts, at: string) {
  const trip = store.parcelTrip.get(id)
  if (trip && !trip.is_moving) store.parcelTrip.put({ ...trip, is_moving: true, next_at: later(at, LEG_MS) })
}

export const tripListeners = [
  on('waybill.made', ({ store, order, at, isReplay }) => {
    if (isReplay) return
    const { id, ttn, parcel_of } = order
    const shared = store.parcelTrip.get(parcel_of ?? 0)
    if (shared) return void store.parcelTrip.put({ ...shared, id })
    // The label of a number that was typed in has been printed elsewhere.
    const hasLeft = order.parcel?.category !== 'created'
    if (order.collected !== undefined)
      store.parcelTrip.put({ id, ttn, is_moving: hasLeft, next_at: hasLeft ? later(at, LEG_MS) : at })
    else store.parcelTrip.put({ id, ttn, is_moving: true, is_slow: true, next_at: later(at, DAY) })
  }),
  on('label.printed', ({ store, order, at }) => {
    setOff(store, order, at)
  }),
  on('order.packed', ({ store, order, at, isReplay }) => {
    if (isReplay) return
    store.packsParcels.put({ id: 1 })
    if (order.ttn && order.ttn_printed) for (const one of ordersIn(store, order.ttn)) setOff(store, one, at)
  }),
  on('order.sentBack', ({ store, order, at, isReplay }) => {
    if (isReplay || !isReturnOnItsWay(order) || store.parcelTrip.get(order.id)) return
    store.parcelTrip.put({ id: order.id, ttn: order.ttn, is_moving: true, next_at: later(at, LEG_MS) })
  }),
  on('order.status', ({ store, order, before, at, isReplay }) => {
    const isRestored = orderPhase({ ...order, status: before }) === 'canceled' && orderPhase(order) !== 'canceled'
    if (isRestored && !isReplay && !store.parcelTrip.get(order.id)) carryOn(store, order, new Date(at))
  }),
  on('order.kept', ({ store, order, at }) => {
    if (!store.parcelTrip.get(order.id)) carryOn(store, order, new Date(at))
  }),
]

/** The goods of a cancelled order are back on the shelf: nobody has brought them to the carrier. */
const isOnItsWay = ({ parcel, stock_deducted, return_state }: OrderFacts) =>
  ['created', 'in_transit', 'arrived'].includes(parcel?.category ?? '') && stock_deducted && return_state === null
/** Nova Poshta's parcel from the buyer; one of any other carrier is received by hand. */
const isReturnOnItsWay = ({ customer_return }: OrderFacts) =>
  customer_return?.state === 'waiting' && customer_return.carrier === 'np' && customer_return.np_status !== COLLECTED
const RETURN_ARRIVED = 'Прибуло у відділення'
const COLLECTED = 'Відправлення отримано'

/** The carrier goes on with a parcel that has been on its way before. */
export function carryOn(store: Store, order: OrderFacts, now: Date) {
  if (!order.ttn || !hasFurtherToGo(order)) return
  const { id, ttn, ttn_printed, parcel } = order
  const is_moving = parcel?.category !== 'created' || ttn_printed
  // Not all of them at the same moment.
  const next_at = later(now, (0.5 + (id % 24) / 24) * DAY)
  store.parcelTrip.put({ id, ttn, is_moving, next_at, ...(is_moving && { is_slow: true }) })
}

/** Cancelled on its way or refused, and not yet back at the seller; no parcel that has yet to be sent. */
const isGoingBack = (order: OrderFacts) =>
  order.stock_deducted &&
  order.parcel?.category !== 'created' &&
  (order.return_state === null
    ? isRefused(order)
    : order.return_state === 'back_in_transit' || order.return_state === 'at_branch')

const hasFurtherToGo = (order: OrderFacts): boolean =>
  isGoingBack(order) || isReturnOnItsWay(order) || isOnItsWay(order)

function handOut(store: Store, order: OrderFacts, at: string) {
  const taken = { category: 'delivered', label: COLLECTED, actual_at: at } as const
  receiveCollected(store, trackParcel(store, order, taken, at), at)
}

/** The parcel comes back to whoever has sent it. */
const isPutBackByHand = (store: Store, order: OrderFacts) =>
  shippingShop(store, order)?.defer_stock_return_until_delivered

function goBack(store: Store, order: OrderFacts, at: string) {
  if (order.parcel?.category !== 'returned')
    return void trackParcel(store, order, { category: 'returned', label: 'Повертається відправнику' }, at)
  if (order.return_state !== 'at_branch') return void trackReturn(store, order, 'at_branch', at)
  const isByHand = Boolean(isPutBackByHand(store, order))
  const back = trackReturn(store, order, 'received_back', at, isByHand)
  if (!isByHand) leaveMoneyBack(store, back, at)
}

/** One part of the way. Answers when the next one begins, where that is not after the usual time. */
function goOneLeg(store: Store, order: OrderFacts, at: string): string | undefined {
  const tell = (news: Parameters<typeof trackParcel>[2]) => void trackParcel(store, order, news, at)
  if (isGoingBack(order)) return goBack(store, order, at)
  const { parcel, customer_return } = order
  // What travels together comes back together.
  const notes = ordersIn(store, order.ttn).map(({ crm_note }) => crm_note)
  if (customer_return && isReturnOnItsWay(order) && !isOnItsWay(order)) {
    if (customer_return.np_status !== RETURN_ARRIVED) return void trackCustomerReturn(store, order, RETURN_ARRIVED, at)
    if (isPutBackByHand(store, order)) return void trackCustomerReturn(store, order, COLLECTED, at)
    return void leaveMoneyBack(store, receiveCustomerReturn(store, order, at), at)
  }
  if (parcel?.category === 'created')
    return tell({ category: 'in_transit', label: 'Відправлення прямує до одержувача' })
  if (parcel?.category === 'in_transit')
    return tell({ category: 'arrived', label: 'Прибув у відділення', paid_from: addDays(kyivDay(at), 7) })

  const paidFrom = parcel?.paid_from ?? kyivDay(at)
  const kept = kyivHour(addDays(paidFrom, DAYS_AT_BRANCH), OPENS)
  if (hasWord('comesback', ...notes) || at >= kept) return tell({ category: 'refused', label: 'Відмова від отримання' })
  if (hasWord('uncollected', ...notes) || kyivDay(at) >= paidFrom) return kept
  return void handOut(store, order, at)
}

/**
 * Whose statuses follow the parcel: at Prom they are the seller's to change. An own order that nobody has collected
 * stays open, to be sent anew or cancelled.
 */
const TRACKED_STATUSES: Record<MarketKey | 'manual', Record<string, string | number>> = {
  prom: {},
  rozetka: { in_transit: 4, arrived: 5, delivered: 6, refused: 12 },
  epicentr: { in_transit: 'sent', arrived: 'delivered', delivered: 'completed', refused: 'returned' },
  kasta: { in_transit: 'SentToDelivery', arrived: 'AtLocation', delivered: 'Delivered', refused: 'Returned' },
  manual: { in_transit: 'received', arrived: 'received', delivered: 'delivered' },
}

function followParcel(store: Store, { id, next_at }: ParcelTripFacts) {
  const order = store.order.get(id)
  // An order that was ended meanwhile stays so, and goods that never left stay on the shelf.
  if (!order || ['done', 'canceled'].includes(orderPhase(order))) return
  if (disconnectedText(store.shop.get(tellingShop(store, order)), order.marketplace)) return
  const status = entryOf(TRACKED_STATUSES, order.marketplace)?.[order.parcel?.category ?? '']
  // What the seller calls paid has been accepted long ago.
  if (status && orderPhase({ ...order, status }) !== orderPhase(order)) changeStatus(store, order, status, next_at)
}

export function moveParcel(store: Store, trip: ParcelTripFacts) {
  const order = store.order.get(trip.id)
  if (order?.ttn !== trip.ttn || !hasFurtherToGo(order)) return store.parcelTrip.remove(trip.id)
  if (isToPack(store, order) && !trip.is_slow) return void store.parcelTrip.put({ ...trip, is_moving: false })
  const next_at = goOneLeg(store, order, trip.next_at) ?? later(trip.next_at, legMs(trip))
  followParcel(store, trip)
  const moved = store.order.get(trip.id)
  if (moved && hasFurtherToGo(moved)) store.parcelTrip.put({ ...trip, next_at })
  else store.parcelTrip.remove(trip.id)
}
