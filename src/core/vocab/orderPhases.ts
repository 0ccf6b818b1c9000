import { entryOf } from '../collections'
import { isOwnSale, type SourceKey } from './channels'
import { isSentBack } from './delivery'
import type { StatusCode } from './orderStatuses'

/** What a status means, whatever its channel calls it. `arrived`: the parcel waits for the buyer. */
type OrderPhase = 'new' | 'working' | 'shipped' | 'arrived' | 'done' | 'canceled'

interface StatusStep {
  readonly phase: OrderPhase
  /** The codes that the channel accepts next. */
  readonly next: readonly string[]
}
const step = (phase: OrderPhase, next = ''): StatusStep => ({ phase, next: next ? next.split(' ') : [] })

const ROZETKA_REFUSALS = '8 18 28 29 33 34 35 36 37 38 39 40 41 42 43 44 49'
const ROZETKA_ENDED = '7 8 11 12 17 18 20 24 25 28 29 30 31 32 33 34 35 36 37 38 39 40 41 42 43 44 45 49 50 71 85 88'
const all = (codes: string, entry: StatusStep) => Object.fromEntries(codes.split(' ').map((code) => [code, entry]))

const SITE: Readonly<Record<string, StatusStep>> = {
  draft: step('new', 'pending canceled'),
  pending: step('new', 'processing paid completed canceled'),
  'on-hold': step('working', 'processing paid completed canceled'),
  processing: step('working', 'paid completed canceled'),
  received: step('working', 'paid completed canceled'),
  paid: step('working', 'completed canceled'),
  delivered: step('done', 'returned'),
  completed: step('done', 'returned'),
  ...all('canceled cancelled', step('canceled', 'pending')),
  ...all('returned refunded', step('canceled')),
}
/** Here nobody but the seller decides: what was set by mistake can be taken back. */
const OWN: Readonly<Record<string, StatusStep>> = {
  draft: step('new', 'pending received canceled'),
  pending: step('new', 'received paid delivered canceled'),
  processing: step('working', 'received paid delivered canceled'),
  received: step('working', 'pending paid delivered canceled'),
  paid: step('working', 'pending received delivered canceled'),
  ...all('delivered completed', step('done', 'pending received paid returned canceled')),
  ...all('canceled cancelled', step('canceled', 'pending received')),
  returned: step('canceled', 'delivered received'),
}

/** The one table from a channel's code to what it means and what may follow. */
const STEPS: Readonly<Record<SourceKey, Readonly<Record<string, StatusStep>>>> = {
  prom: {
    draft: step('new', 'pending canceled'),
    pending: step('new', 'received paid delivered canceled'),
    received: step('working', 'paid delivered canceled'),
    paid: step('working', 'received delivered canceled'),
    ...all('delivered completed', step('done', 'canceled')),
    ...all('canceled cancelled returned', step('canceled')),
  },
  rozetka: {
    1: step('new', `26 2 3 55 ${ROZETKA_REFUSALS}`),
    26: step('working', `2 3 55 61 ${ROZETKA_REFUSALS}`),
    2: step('working', `3 55 61 ${ROZETKA_REFUSALS}`),
    55: step('working', `26 3 50 ${ROZETKA_REFUSALS}`),
    3: step('working', `61 4 5 ${ROZETKA_REFUSALS}`),
    61: step('working', `82 4 5 ${ROZETKA_REFUSALS}`),
    81: step('working'),
    82: step('shipped', '4 5 80'),
    4: step('shipped', '5 80 6 11 12'),
    5: step('arrived', '6 11 12'),
    80: step('arrived', '6 11 12'),
    6: step('done', '19'),
    19: step('canceled', '85'),
    ...all(ROZETKA_ENDED, step('canceled')),
  },
  epicentr: {
    new: step('new', 'confirmed_by_merchant canceled'),
    ...all('confirmed confirmed_by_merchant', step('working', 'sent canceled')),
    sent: step('shipped', 'delivered completed returned'),
    delivered: step('arrived', 'completed returned'),
    ...all('completed closed', step('done', 'returned')),
    ...all('canceled canceled_by_merchant closed_merchant_rejection returned', step('canceled')),
    return_requested: step('done', 'returned'),
  },
  kasta: {
    ...all('Created PaymentReceived', step('new', 'ConfirmedBySupplier Cancelled')),
    ConfirmedBySupplier: step('working', 'Packed Cancelled'),
    Packed: step('working', 'AnnouncedForDelivery Cancelled'),
    AnnouncedForDelivery: step('working', 'SentToDelivery Cancelled'),
    MoneySettleSuccess: step('working', 'SentToDelivery Cancelled'),
    SentToDelivery: step('shipped', 'AtLocation Delivered Returned'),
    AtLocation: step('arrived', 'Delivered Returned'),
    Delivered: step('done', 'Returned'),
    ...all('Cancelled Canceled Returned Refunded', step('canceled')),
  },
  woocommerce: SITE,
  magento: SITE,
  horoshop: {
    ...SITE,
    hs_1: step('new', 'processing paid completed canceled'),
    hs_2: step('working', 'paid completed canceled'),
    hs_6: step('shipped', 'completed canceled'),
    hs_3: step('done', 'returned'),
    hs_4: step('canceled', 'pending'),
  },
  opencart: SITE,
  manual: OWN,
  // Sold over the counter: what is paid has been handed over.
  pos: {
    ...all('paid delivered completed', step('done', 'returned canceled')),
    ...all('canceled cancelled', step('canceled', 'paid')),
    returned: step('canceled'),
  },
}
const stepOf = (marketplace: string, status: StatusCode): StatusStep | undefined => {
  const steps = entryOf(STEPS, marketplace) ?? SITE
  const code = String(status ?? '')
  return Object.hasOwn(steps, code) ? steps[code] : undefined
}

/**
 * What the channel's status alone says, for what is told to the channel or heard from it. A code that the table does not
 * hold, such as a seller's own Prom status, is an order in work.
 */
export function orderPhase(order: { marketplace?: string | null; status?: StatusCode }): OrderPhase {
  return stepOf(order.marketplace ?? '', order.status)?.phase ?? 'working'
}
/** Nobody has said yes to it: at Rozetka «На розгляді» and «Очікує оплату» set an order aside. */
export const isUnaccepted = (order: { marketplace: string; status: StatusCode }): boolean =>
  orderPhase(order) === 'new' || (order.marketplace === 'rozetka' && ['2', '55'].includes(String(order.status)))

const WAY: readonly OrderPhase[] = ['new', 'working', 'shipped', 'arrived', 'done']
const OF_PARCEL: Readonly<Record<string, OrderPhase>> = { in_transit: 'shipped', arrived: 'arrived', delivered: 'done' }

export interface OrderOnItsWay {
  marketplace?: string | null
  status?: StatusCode
  parcel?: { category: string } | null
}
/**
 * How far an order has come: at Prom and in own orders nobody moves the status along with the parcel. One that was not
 * collected has been sent, and no more, whatever its status says.
 */
export function orderStage(order: OrderOnItsWay): OrderPhase {
  const phase = orderPhase(order)
  if (phase === 'canceled') return phase
  const category = order.parcel?.category
  if (isSentBack(category)) return 'shipped'
  const reached = entryOf(OF_PARCEL, category ?? '') ?? phase
  return WAY.indexOf(reached) > WAY.indexOf(phase) ? reached : phase
}

/** What the channel accepts next. */
export function nextStatuses(order: OrderOnItsWay): readonly string[] {
  const known = stepOf(order.marketplace ?? '', order.status)
  // Nobody but the seller learns there that a parcel has come back.
  const isBack = isOwnSale(order.marketplace ?? '') && order.parcel?.category === 'returned'
  if (known && isBack && known.phase !== 'canceled') return [...new Set([...known.next, 'returned'])]
  if (known) return known.next
  return order.marketplace === 'prom' ? ['received', 'paid', 'delivered', 'canceled'] : []
}

/** Every code that the table holds for this channel. */
export const knownStatuses = (marketplace: string): string[] => Object.keys(entryOf(STEPS, marketplace) ?? SITE)

/** Every code that a seller can set on this channel. */
export function settableStatuses(marketplace: string): string[] {
  const steps = entryOf(STEPS, marketplace) ?? SITE
  const reachable = new Set(Object.values(steps).flatMap((entry) => entry.next))
  return Object.keys(steps).filter((code) => reachable.has(code))
}
