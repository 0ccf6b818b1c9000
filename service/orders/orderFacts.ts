import { fullName, normKey, searchText } from '@/core/format'
import { CARRIERS, type CarrierKey, carrierOf } from '@/core/vocab/carriers'
import { channelOf } from '@/core/vocab/channels'
import { isSentBack, type ReturnState } from '@/core/vocab/delivery'
import { orderPhase } from '@/core/vocab/orderPhases'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { paymentKind } from '@/core/vocab/payments'
import {
  type CustomerReturnRecord,
  type FiscalReceiptRecord,
  type FopRoutingRule,
  isNpReturnNumber,
  type NpDoorAddress,
  type RawOrder,
  RULE_DELIVERIES,
} from '@/orders/order'
import { addDays, dayStart, kyivDay } from '../core/days'
import { type Events, emit } from '../core/events'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { customerOf } from '../crm/customerFacts'
import { articleNow, linkedCard } from '../stock/cardFacts'
import { channelOfCards, linkArticle } from '../stock/cardLinks'
import { type LedgerSource, moveStock, rowNow } from '../stock/stockFacts'
import { keepCollected } from '../waybills/collectedSum'
import { commissionOf, refusedParcels } from './fees'
import { statusNow, toldPart, unpaidStatus, withPart } from './orderMoney'
import { nextOrderNumber } from './orderNumbers'
import { untick } from './pickLinkFacts'

export interface OrderLineFacts {
  id: number
  name: string
  /** Article of the stock row; empty when the line belongs to none. */
  sku: string
  /** What the channel itself calls the article. */
  channel_sku: string
  price: number
  quantity: number
  image_url: string
  purchase_id: number | null
  /** Found by the card of another product: the seller may correct it. */
  is_card_match: boolean
  /** What a piece had cost when it left the stock. */
  unit_cost: number | null
}

/** What the carrier says of a parcel. */
interface ParcelNews {
  category: 'created' | 'in_transit' | 'arrived' | 'delivered' | 'refused' | 'returned'
  label: string
  scheduled_at?: string | null
  actual_at?: string | null
  /** First day of paid storage at the branch, and what it has cost so far. */
  paid_from?: string | null
  storage_price?: number
}

/** One order, as the service keeps it. The list and the card are computed from it. */
export interface OrderFacts {
  id: number
  order_id: string
  local_no: number | null
  marketplace: string
  shop_id: number
  fulfill_shop_id: number | null
  fulfill_manual: boolean
  status: string | number
  crm_status_id: number | null
  date_created: string
  date_modified: string

  customer_id: number | null
  client_first_name: string
  client_last_name: string
  phone: string
  email: string
  client_notes: string
  buyer_rating: number | null
  recipient_first_name: string
  recipient_last_name: string
  recipient_phone: string

  delivery_provider: string
  delivery_service_name: string
  delivery_service_id: number | null
  delivery_option_name: string
  delivery_address: string
  delivery_cost: number | null
  /** Known only of a waybill that was made here. */
  is_delivery_paid_by_seller?: boolean
  np_address: NpDoorAddress | null

  ttn: string
  ttn_delivery_type: string
  ttn_created_at: string | null
  ttn_printed: boolean
  /** The other order of the same buyer in whose parcel its goods travel. */
  parcel_of?: number
  parcel: ParcelNews | null
  /** Its waybill was taken off after it had left: the carrier goes on with it, should its number be typed in again. */
  parcel_taken_off?: Pick<OrderFacts, 'ttn' | 'ttn_delivery_type' | 'ttn_created_at' | 'ttn_printed' | 'parcel'> &
    // What its goods have cost. Orders that were stored earlier don't tell.
    Partial<Pick<OrderFacts, 'amount_total'>>
  /** What the seller has paid for the way there of each refused parcel whose waybill is no longer the order's. */
  refused_parcels?: Record<string, number>
  packed_at: string | null
  /** Sold over the counter: the buyer has the goods in his hands. */
  is_handed_over?: boolean
  waybill_printed_at: string | null
  /** The date of its sales waybill: that of the first copy. */
  waybill_day?: string

  stock_deducted: boolean
  /** The user who has made it by hand. */
  entered_by?: number
  /** When a first sync brought it: what happened to it before is in the marketplace's quantities already. */
  loaded_at?: string
  stock_returned_manually_at: string | null
  /** A parcel on its way back to the seller. */
  return_state: ReturnState | null
  /** An exchange has replaced the goods that come back: the order's own are those that were sent instead. */
  customer_return: (CustomerReturnRecord & { is_replaced?: boolean }) | null
  /** What a waybill for sending the goods anew has put an end to; it holds again when that is taken away unsent. */
  before_resending?: Partial<
    Pick<
      OrderFacts,
      'customer_return' | 'delivery_provider' | 'fiscal' | 'parcel_taken_off' | 'return_state' | 'stock_deducted'
    >
  >

  amount_total: number
  /** What has come in advance. */
  prepaid: number
  /** The part of it that the seller has typed, and no payment has shown yet. */
  prepaid_told?: number
  /** The part of it that was the seller's mark "paid" before the quantities changed; it goes with the mark. */
  prepaid_by_mark?: number
  /** What a carrier has collected for it, where that wasn't all: then it is simply paid. */
  paid_to_carrier?: number
  /** What was paid beyond its sum for the goods of an exchange that was called off; it goes with the mark "paid". */
  paid_for_others?: number
  payment_option_name: string
  payment_status: 'paid' | 'unpaid' | ''
  payment_reconciled: boolean
  commission: number | null
  commission_source: 'estimate' | 'none' | 'exact'
  fiscal: FiscalReceiptRecord | null
  fiscal_prepay: FiscalReceiptRecord | null
  has_fiscal_external: boolean

  lines: OrderLineFacts[]
  /** What the buyer was told with the last status, and why the order was cancelled. */
  seller_comment?: string
  cancellation_reason?: string
  crm_note: string | null
  tags: string[]
  raw: RawOrder
}

declare module '../core/facts' {
  interface Facts {
    order: OrderFacts
    /** Counts the account's own order numbers; holds no records. */
    localNumber: { id: number }
    fopRule: FopRoutingRule & { position: number }
    /** A status of the seller's own at Prom: "custom-17". */
    customStatus: { id: string; name: string }
  }
}

declare module '../core/events' {
  interface Events {
    'order.arrived': { order: OrderFacts }
    /** `before` is the status that it had. */
    'order.status': { order: OrderFacts; before: string | number }
    /** A part of its sum has come in advance. */
    'order.prepaid': { order: OrderFacts }
    'order.paid': { order: OrderFacts }
    /** The carrier has news of its parcel. */
    'order.parcel': { order: OrderFacts; before: ParcelNews | null }
    'order.packed': { order: OrderFacts }
    /** Its buyer sends the goods back. */
    'order.sentBack': { order: OrderFacts }
    /** They were never back: its buyer has them. */
    'order.kept': { order: OrderFacts }
    /** Its goods lie on the shelf again. */
    'order.restocked': { order: OrderFacts }
    'order.deleted': { order: OrderFacts }
    'waybill.made': { order: OrderFacts }
    'label.printed': { order: OrderFacts }
    'waybill.removed': { order: OrderFacts; ttn: string }
  }
}

type OrderEvent = { [Name in keyof Events]: Events[Name] extends { order: OrderFacts } ? Name : never }[keyof Events]

/** Tells what has happened to an order, and gives it as the listeners have left it. */
export function announce<Name extends OrderEvent>(
  store: Store,
  name: Name,
  event: Events[Name],
  at: string,
): OrderFacts {
  emit(store, name, event, at)
  return store.order.get(event.order.id) ?? event.order
}

type Change = Partial<Omit<OrderFacts, 'id'>>
function save(store: Store, order: OrderFacts, change: Change, at: string): OrderFacts {
  const changed = { ...order, ...change, date_modified: at }
  const saved = store.order.put({ ...changed, payment_status: statusNow(changed) })
  keepCollected(store, saved)
  return saved
}

// What happens to an order; each event draws its own consequences ------------------------------------------------------

export type NewOrder = Pick<OrderFacts, 'marketplace' | 'shop_id' | 'status'> &
  Partial<Omit<OrderFacts, 'lines'>> & {
    lines: (Pick<OrderLineFacts, 'name' | 'price' | 'quantity'> & Partial<OrderLineFacts>)[]
  }

/** How an order names its delivery to a branch of Nova Poshta. */
export const BY_NOVA_POSHTA = {
  delivery_provider: 'Нова Пошта',
  delivery_option_name: 'Доставка «Нова Пошта»',
} as const
/** How an own order names who is to carry it. */
export const deliveryBy = (carrier: CarrierKey | 'other') =>
  carrier === 'nova_poshta'
    ? BY_NOVA_POSHTA
    : { delivery_provider: carrier === 'other' ? '' : CARRIERS[carrier].label, delivery_option_name: '' }

/** Rozetka knows the lines of its orders by numbers of its own. */
const purchaseId = (marketplace: string, order: number, position: number) =>
  marketplace === 'rozetka' ? order * 100 + position + 1 : null
/** The order as its marketplace has it now: numbers that did not come with its lines come with them this time. */
export const readAgain = (store: Store, order: OrderFacts, at: string): OrderFacts => {
  const numbered = (line: OrderLineFacts, position: number) => ({
    ...line,
    purchase_id: line.purchase_id ?? purchaseId(order.marketplace, order.id, position),
  })
  return save(store, order, { lines: order.lines.map(numbered) }, at)
}

type Place = Pick<OrderFacts, 'shop_id' | 'marketplace'>
/** Orders of one ФОП and channel are told apart by their numbers alone. */
export const isNumberTaken = (store: Store, { shop_id, marketplace }: Place, number: string): boolean =>
  store.order
    .where('order_id', number)
    .some((one) => one.shop_id === shop_id && channelOf(one.marketplace) === channelOf(marketplace))

/** An order without a number of its own is called by its id, which may be the number that a site gave to another. */
function freeId(store: Store, place: Place): number {
  const id = store.order.nextId()
  return isNumberTaken(store, place, String(id)) ? freeId(store, place) : id
}

/** An order comes in: it finds its buyer by phone, its goods by article, its ФОП by the rules, and reserves the stock. */
export function arriveOrder(store: Store, known: NewOrder, at: string): OrderFacts {
  const id = known.id ?? freeId(store, known)
  const place = { shop_id: known.shop_id, marketplace: channelOfCards(known.marketplace) }
  const lines = known.lines.map((line, position): OrderLineFacts => {
    const channel_sku = line.channel_sku ?? line.sku ?? ''
    const tied = linkedCard(store, place, channel_sku)?.sku
    const row = rowNow(store, tied ?? line.sku ?? '')
    const sku = row?.id ?? line.sku ?? ''
    return {
      id: id * 100 + position + 1,
      image_url: row?.image_url ?? '',
      purchase_id: purchaseId(known.marketplace, id, position),
      is_card_match: Boolean(tied),
      unit_cost: null,
      ...line,
      sku,
      channel_sku,
    }
  })
  const order: OrderFacts = {
    order_id: String(id),
    local_no: nextOrderNumber(store, known.date_created ?? at),
    fulfill_shop_id: null,
    fulfill_manual: false,
    crm_status_id: null,
    date_created: at,
    date_modified: at,
    customer_id: null,
    client_first_name: '',
    client_last_name: '',
    phone: '',
    email: '',
    client_notes: '',
    buyer_rating: null,
    recipient_first_name: '',
    recipient_last_name: '',
    recipient_phone: '',
    delivery_provider: '',
    delivery_service_name: '',
    delivery_service_id: null,
    delivery_option_name: '',
    delivery_address: '',
    delivery_cost: null,
    np_address: null,
    ttn: '',
    ttn_delivery_type: '',
    ttn_created_at: null,
    ttn_printed: false,
    parcel: null,
    packed_at: null,
    waybill_printed_at: null,
    stock_deducted: false,
    stock_returned_manually_at: null,
    return_state: null,
    customer_return: null,
    amount_total: totalOf(lines),
    prepaid: 0,
    prepaid_told: known.prepaid,
    payment_option_name: '',
    // A transfer to the seller's own account comes after the order, if it comes.
    payment_status: paymentKind(known.payment_option_name ?? '') === 'invoice' ? 'unpaid' : '',
    payment_reconciled: false,
    ...commissionOf(store, known.marketplace, lines),
    fiscal: null,
    fiscal_prepay: null,
    has_fiscal_external: false,
    crm_note: null,
    tags: [],
    raw: {},
    ...known,
    id,
    lines,
  }
  const person = {
    first_name: order.client_first_name,
    last_name: order.client_last_name,
    phone: order.phone,
    email: order.email,
  }
  order.customer_id = customerOf(store, person, at)?.id ?? null
  // Whoever brings history lets the rules choose at its end: they touch nothing that has been sent.
  if (!order.fulfill_manual && !order.loaded_at) order.fulfill_shop_id = ruledShop(store, order)
  const phase = orderPhase(order)
  if (phase === 'done') order.lines = withCosts(store, order)
  const kept = store.order.put(order)
  return announce(store, 'order.arrived', { order: phase === 'canceled' ? kept : takeFromStock(store, kept, at) }, at)
}

export const totalOf = (lines: readonly OrderLineFacts[]) =>
  rounded(lines.reduce((sum, { price, quantity }) => sum + price * quantity, 0))

/** The goods are promised to this order: they leave the shared stock, once. */
function takeFromStock(store: Store, order: OrderFacts, at: string): OrderFacts {
  if (order.stock_deducted) return order
  const lines = order.lines.map((line) => moveLine(store, order, line, -line.quantity, 'order_confirmed', at))
  return save(store, order, { lines, stock_deducted: true, stock_returned_manually_at: null }, at)
}
/** An order that is to be sent anew needs its goods again, but for those that the buyer has sent back. */
const promiseGoods = (store: Store, order: OrderFacts, at: string) =>
  orderPhase(order) === 'canceled' || order.customer_return?.state === 'received'
    ? order
    : takeFromStock(store, order, at)
/** Moves the goods of a line; it comes back with the cost of the batches that it now has them from. */
function moveLine(
  store: Store,
  order: OrderFacts,
  line: OrderLineFacts,
  delta: number,
  source: LedgerSource,
  at: string,
) {
  if (!line.sku || (order.loaded_at && at < order.loaded_at)) return line
  const moved = moveStock(store, articleNow(store, line.sku), delta, {
    at,
    source,
    order: ledgerOrder(order),
    article: line.channel_sku,
    isHandedOver: order.is_handed_over || order.marketplace === 'pos',
  })
  return { ...line, unit_cost: moved?.unit_cost ?? line.unit_cost }
}
/** What a piece has cost: that of its batch; without one, as the stock has it until the goods are sent. */
export const unitCostOf = (store: Store, { unit_cost, sku }: OrderLineFacts): number | null =>
  unit_cost ?? rowNow(store, sku)?.cost_price ?? null
/** Settles the costs when the goods are sent: later purchases change no old profit. */
const withCosts = (store: Store, order: OrderFacts): OrderLineFacts[] =>
  order.lines.map((line) => ({ ...line, unit_cost: unitCostOf(store, line) }))

/** The goods lie on the shelf again, to be packed anew; a second call changes nothing. */
function putBack(store: Store, order: OrderFacts, source: LedgerSource, at: string, change: Change = {}): OrderFacts {
  if (!order.stock_deducted) return save(store, order, change, at)
  for (const line of order.lines) moveLine(store, order, line, line.quantity, source, at)
  untick(store, new Set(order.lines.map(({ id }) => id)))
  const before_resending = order.before_resending && { ...order.before_resending, return_state: null }
  const here = { before_resending, stock_deducted: false, packed_at: null }
  // A parcel from the buyer can't bring them once more.
  const awaited = isComingBack(order) && { customer_return: null }
  const restocked = save(store, order, { ...here, ...awaited, ...change }, at)
  return announce(store, 'order.restocked', { order: restocked }, at)
}
const ledgerOrder = (order: OrderFacts) => ({
  order: order.id,
  order_id: order.order_id,
  marketplace: order.marketplace,
  shop_id: order.shop_id,
  customer: fullName(order.client_first_name, order.client_last_name),
  had_ttn: Boolean(order.ttn),
})

const HANDED_BACK = { category: 'returned', label: 'Повернення отримано відправником' } as const
/** The carrier holds the parcel: created labels can still be thrown away. */
const isWithCarrier = ({ parcel }: OrderFacts) =>
  parcel !== null && ['in_transit', 'arrived', 'refused', 'returned'].includes(parcel.category)

/** The buyer sends the order's goods back, or has done so, and gets no others for them. */
export const isComingBack = ({ customer_return }: OrderFacts) =>
  customer_return !== null && !customer_return.is_replaced

/** The buyer has had goods of this order before the present ones: its status may still tell of those. */
export const isSentAnew = ({ before_resending: before }: OrderFacts) =>
  Boolean(before?.customer_return || before?.stock_deducted)

/** A new status, wherever it comes from. */
export function changeStatus(store: Store, order: OrderFacts, status: string | number, at: string): OrderFacts {
  const changed = saveStatus(store, order, status, at)
  if (String(status) === String(order.status)) return changed
  return announce(store, 'order.status', { order: changed, before: order.status }, at)
}

/** What holds again without this waybill: it was never used, or its parcel was refused and is back. */
function beforeUnsent(order: OrderFacts): NonNullable<OrderFacts['before_resending']> {
  const { parcel, stock_deducted, before_resending = {} } = order
  const isHere = parcel?.category === 'created' || (isSentBack(parcel?.category) && !stock_deducted)
  return isHere ? before_resending : {}
}

/** Another order's goods are in the same parcel, which goes on to the buyer with all that is in it. */
const isCarriedOn = (store: Store, order: OrderFacts) =>
  ['in_transit', 'arrived'].includes(order.parcel?.category ?? '') &&
  store.order.where('ttn', order.ttn).some((one) => one.id !== order.id && orderPhase(one) !== 'canceled')

/** The goods of a cancelled order go back, unless a parcel still has to bring them. */
function takeBack(store: Store, order: OrderFacts, at: string): OrderFacts {
  if (!order.stock_deducted || isCarriedOn(store, order)) return order
  const isWithBuyer = order.parcel?.category === 'delivered' || isComingBack(order)
  const awaited = isWithCarrier(order) ? 'back_in_transit' : isWithBuyer ? 'handed_over' : null
  const return_state = order.return_state ?? beforeUnsent(order).return_state ?? awaited
  // Those that were cancelled before have waited for this one.
  if (return_state === 'back_in_transit')
    for (const one of store.order.where('ttn', order.ttn))
      if (one.id !== order.id && one.stock_deducted && !one.return_state) save(store, one, { return_state }, at)
  return return_state ? save(store, order, { return_state }, at) : putBack(store, order, 'order_canceled', at)
}

function saveStatus(store: Store, order: OrderFacts, status: string | number, at: string): OrderFacts {
  const before = orderPhase(order)
  const changed = save(store, order, { status }, at)
  const phase = orderPhase(changed)
  if (phase === 'canceled') return before === 'canceled' ? changed : takeBack(store, changed, at)
  if (before === 'canceled') {
    // Its parcel has come back: the next one needs a waybill of its own.
    const { return_state, stock_deducted, parcel } = order
    const isNext = parcel?.category === 'created'
    const isBack = !isNext && (return_state === 'received_back' || (!stock_deducted && isSentBack(parcel?.category)))
    const unsent = order.ttn && isBack ? removeWaybill(store, changed, at) : changed
    const restored = save(store, unsent, { return_state: null }, at)
    return promiseGoods(store, restored, at)
  }
  if (phase !== 'done') return changed
  const commission_source = changed.commission_source === 'estimate' ? 'exact' : changed.commission_source
  return save(store, changed, { commission_source, lines: withCosts(store, changed) }, at)
}

interface NewWaybill {
  ttn: string
  /** `nova_poshta`, `ukr_poshta`, `rozetka_delivery`, `meest`, `justin` or `other`. */
  delivery_type: string
  provider?: string
  /** Left out where the carrier does not tell. */
  is_delivery_paid_by_seller?: boolean
  scheduled_at?: string
  /** What the carrier's own record adds to the order's. */
  raw?: RawOrder
  parcel_of?: number
  /** What is known of it already. */
  parcel?: ParcelNews | null
}

/** The order's own record, without what the carrier of its last waybill has added. */
function ofChannel({ rz_delivery_state: _rz, meest_state: _meest, ukrposhta_state: _up, ...raw }: RawOrder): RawOrder {
  return raw
}

/** An order gets its waybill, made here or typed in by hand. */
export function attachWaybill(store: Store, order: OrderFacts, waybill: NewWaybill, at: string): OrderFacts {
  const { delivery_provider, parcel_taken_off } = order
  // The buyer still has to send back what he had before: this parcel takes other goods.
  const replaced = order.stock_deducted && isComingBack(order) && order.customer_return
  const ended = {
    // The buyer may send back what he gets now as well.
    ...(!order.stock_deducted && isComingBack(order) && { customer_return: order.customer_return }),
    ...(replaced && { stock_deducted: true }),
    // A receipt that was taken back belongs to what was sent before: this sale has none yet, unless from elsewhere.
    ...(order.fiscal?.returned && !order.fiscal.external && { fiscal: order.fiscal }),
    // The parcel that went before still has to bring its goods.
    ...(order.stock_deducted && order.return_state && { return_state: order.return_state }),
  }
  const shipped = save(
    store,
    order,
    {
      ttn: waybill.ttn,
      ttn_delivery_type: waybill.delivery_type,
      ttn_created_at: at,
      ttn_printed: (waybill.parcel?.category ?? 'created') !== 'created',
      parcel_of: waybill.parcel_of,
      delivery_provider: waybill.provider ?? delivery_provider,
      is_delivery_paid_by_seller: waybill.is_delivery_paid_by_seller,
      parcel: waybill.parcel ?? {
        category: 'created',
        label: 'Накладну створено',
        scheduled_at: waybill.scheduled_at ?? null,
      },
      parcel_taken_off: undefined,
      refused_parcels: refusedParcels(order),
      // This parcel goes to the buyer, whatever has become of an earlier one.
      return_state: null,
      ...(ended.customer_return && { customer_return: null }),
      ...(replaced && {
        customer_return: { ...replaced, is_replaced: true },
        stock_deducted: false,
        packed_at: null,
      }),
      ...(ended.fiscal && { fiscal: null }),
      // A corrected number is still the same parcel's.
      before_resending: { delivery_provider, parcel_taken_off, ...beforeUnsent(order), ...ended },
      lines: withCosts(store, order),
      raw: { ...ofChannel(order.raw), ...waybill.raw },
    },
    at,
  )
  return announce(store, 'waybill.made', { order: takeFromStock(store, shipped, at) }, at)
}

/** The waybill is gone; what was known of its parcel goes with it. */
export function removeWaybill(store: Store, order: OrderFacts, at: string): OrderFacts {
  const before = beforeUnsent(order)
  const { customer_return = null, fiscal = null, return_state = null, stock_deducted = false } = before
  // What is said to come back of goods that were never sent goes with them.
  const awaited = order.customer_return?.is_replaced && { ...order.customer_return, is_replaced: false }
  // Where this parcel and its goods are says nothing of those that the buyer had before.
  const former = { stock_deducted, customer_return: awaited || customer_return, return_state, parcel: null }
  const isFormerLeft = stock_deducted || (customer_return && !awaited)
  const unpacked = isFormerLeft ? putBack(store, order, 'order_canceled', at, former) : order
  const kept = orderPhase(order) === 'canceled' ? takeBack(store, unpacked, at) : unpacked
  const gone = {
    ttn: '',
    ttn_delivery_type: '',
    ttn_created_at: null,
    ttn_printed: false,
    parcel_of: undefined,
    parcel: null,
    delivery_provider: before.delivery_provider ?? order.delivery_provider,
    parcel_taken_off: before.parcel_taken_off ?? takenOff(order),
    refused_parcels: refusedParcels(order),
    return_state: kept.stock_deducted ? (kept.return_state ?? return_state) : null,
    fiscal: order.fiscal ?? fiscal,
    before_resending: undefined,
    raw: ofChannel(order.raw),
  }
  const unsent = save(store, kept, gone, at)
  const removed = announce(store, 'waybill.removed', { order: promiseGoods(store, unsent, at), ttn: order.ttn }, at)
  return stock_deducted && !removed.customer_return ? withFormerParcel(store, removed, at) : removed
}
function takenOff(order: OrderFacts): OrderFacts['parcel_taken_off'] {
  const { ttn, ttn_delivery_type, ttn_created_at, ttn_printed, parcel, amount_total } = order
  return parcel && parcel.category !== 'created'
    ? { ttn, ttn_delivery_type, ttn_created_at, ttn_printed, parcel, amount_total }
    : undefined
}

/**
 * The buyer keeps his goods after all, and nothing is sent instead: the parcel that has brought them is the order's again,
 * and their price. What he has paid for others is too much.
 */
function withFormerParcel(store: Store, order: OrderFacts, at: string): OrderFacts {
  const { ttn, parcel_taken_off: former } = order
  const isKept = !ttn && former?.parcel?.category === 'delivered' && orderPhase(order) !== 'canceled'
  if (!isKept) return order
  const { amount_total = order.amount_total } = former
  const tooMuch = order.payment_status === 'paid' ? Math.max(0, order.amount_total - amount_total) : 0
  const paid_for_others = rounded((order.paid_for_others ?? 0) + tooMuch)
  return save(store, order, { ...former, parcel_taken_off: undefined, paid_for_others }, at)
}

/** What was sent instead is refused and back, and the buyer keeps what he had: it is nothing of this sale. */
function withoutRefused(store: Store, order: OrderFacts, at: string): OrderFacts {
  const isKept = !order.customer_return && orderPhase(order) !== 'canceled'
  const isOver = isKept && isSentBack(order.parcel?.category) && beforeUnsent(order).stock_deducted
  return isOver ? removeWaybill(store, order, at) : order
}

/** Labels of these waybills were printed. */
export function markLabelsPrinted(store: Store, numbers: readonly string[], at: string) {
  for (const order of numbers.flatMap((number) => store.order.where('ttn', number)))
    if (!order.ttn_printed) emit(store, 'label.printed', { order: save(store, order, { ttn_printed: true }, at) }, at)
}

/** News of the parcel. A refused one travels back; once it is received back, its goods are in stock again. */
export function trackParcel(store: Store, order: OrderFacts, news: ParcelNews, at: string): OrderFacts {
  const return_state = news.category === 'refused' ? 'back_in_transit' : order.return_state
  const tracked = save(store, order, { parcel: { ...order.parcel, ...news }, return_state }, at)
  return announce(store, 'order.parcel', { order: tracked, before: order.parcel }, at)
}
export function trackReturn(
  store: Store,
  order: OrderFacts,
  state: ReturnState,
  at: string,
  isManualOnly = false,
): OrderFacts {
  if (state !== 'received_back' || isManualOnly) return save(store, order, { return_state: state }, at)
  const parcel = { ...order.parcel, ...HANDED_BACK }
  const returned = putBack(store, order, 'order_canceled', at, { return_state: null, parcel })
  return withoutRefused(store, announce(store, 'order.parcel', { order: returned, before: order.parcel }, at), at)
}
/** The seller took the parcel back before the carrier said so. */
export function returnByHand(store: Store, order: OrderFacts, at: string): OrderFacts {
  const isToSend = !order.ttn && orderPhase(order) !== 'canceled'
  const return_state = isToSend ? null : 'received_back'
  const parcel = isWithCarrier(order) ? { ...order.parcel, ...HANDED_BACK } : order.parcel
  const returned = putBack(store, order, 'manual_return', at, { stock_returned_manually_at: at, return_state, parcel })
  return isToSend ? promiseGoods(store, returned, at) : withoutRefused(store, returned, at)
}

/** The buyer sends the goods back; once received, they are in stock and the order leaves the figures. */
export function startCustomerReturn(
  store: Store,
  order: OrderFacts,
  { ttn, reason, now }: { ttn: string | null; reason: string | null; now: boolean },
  at: string,
): OrderFacts {
  const isNp = isNpReturnNumber(ttn ?? '')
  const customer_return: CustomerReturnRecord = {
    state: 'waiting',
    ttn,
    carrier: ttn ? (isNp ? 'np' : 'other') : null,
    np_status: isNp && !now ? 'Прямує до відправника' : null,
    reason,
    received_at: null,
  }
  const started = save(store, order, { customer_return }, at)
  return now ? receiveCustomerReturn(store, started, at) : announce(store, 'order.sentBack', { order: started }, at)
}
export function receiveCustomerReturn(store: Store, order: OrderFacts, at: string): OrderFacts {
  if (order.customer_return?.state !== 'waiting') return order
  const { is_replaced, ...known } = order.customer_return
  const np_status = known.np_status && 'Відправлення отримано'
  const customer_return = { ...known, state: 'received' as const, received_at: at, np_status }
  if (!is_replaced) return putBack(store, order, 'customer_return', at, { customer_return })
  // The order stays the sale of what was sent instead.
  const lines = order.lines.map((line) => moveLine(store, order, line, line.quantity, 'customer_return', at))
  const before_resending = { ...order.before_resending, customer_return, stock_deducted: false }
  const exchanged = save(store, order, { lines, customer_return: null, before_resending }, at)
  return announce(store, 'order.restocked', { order: exchanged }, at)
}

/** The buyer has sent nothing back after all: what was taken in by mistake is his again. */
export function dropCustomerReturn(store: Store, order: OrderFacts, at: string): OrderFacts {
  const wasReceived = order.customer_return?.state === 'received'
  const gone = wasReceived ? takeFromStock(store, order, at) : order
  // Those of a cancelled order are still to come back.
  const awaited = wasReceived && orderPhase(gone) === 'canceled' ? takeBack(store, gone, at) : gone
  const unsent = save(store, awaited, { customer_return: null }, at)
  const kept = withFormerParcel(store, withoutRefused(store, unsent, at), at)
  return wasReceived ? announce(store, 'order.kept', { order: kept }, at) : kept
}

/** A part of the sum has come; the rest is still owed. `told` is what was said to have come, and is this money. */
export function prepay(
  store: Store,
  order: OrderFacts,
  amount: number,
  at: string,
  told = toldPart(order) === amount ? amount : 0,
): OrderFacts {
  return announce(store, 'order.prepaid', { order: save(store, order, withPart(order, amount, told), at) }, at)
}

/** The order is paid, or the mark of it is taken off. */
export function markPaid(store: Store, order: OrderFacts, isPaid: boolean, at: string): OrderFacts {
  const payment_status = isPaid ? 'paid' : unpaidStatus(order)
  const money = isPaid ? {} : unmarked(order)
  const marked = save(store, order, { payment_status, payment_reconciled: isPaid, ...money }, at)
  return isPaid && order.payment_status !== 'paid' ? announce(store, 'order.paid', { order: marked }, at) : marked
}

/** Packed, or unpacked again; one that is so already keeps its time. */
export function packOrder(store: Store, order: OrderFacts, isPacked: boolean, at: string): OrderFacts {
  if (Boolean(order.packed_at) === isPacked) return order
  const marked = save(store, order, { packed_at: isPacked ? at : null }, at)
  return isPacked ? announce(store, 'order.packed', { order: marked }, at) : marked
}

/** A receipt of the sale, of a prepayment, or the mark that it was issued elsewhere. */
export const addReceipt = (
  store: Store,
  order: OrderFacts,
  receipt: { fiscal?: FiscalReceiptRecord | null; fiscal_prepay?: FiscalReceiptRecord | null },
  at: string,
): OrderFacts => save(store, order, receipt, at)

/** Any other change of an order's own fields. */
export const editOrder = save

/** Without the mark the order owes its sum again, also where other quantities have made a prepayment of it. */
const unmarked = ({ prepaid, prepaid_by_mark = 0 }: OrderFacts): Change => ({
  prepaid: rounded(prepaid - prepaid_by_mark),
  prepaid_by_mark: 0,
  paid_for_others: 0,
})

/** The money that has come stays the same: of what the goods cost now it may be a part, or all. */
function paidOf(order: OrderFacts, amount_total: number): Change {
  const wasPaid = order.payment_status === 'paid'
  const { paid_to_carrier = 0 } = order
  const marked = wasPaid ? Math.max(0, order.amount_total - order.prepaid - paid_to_carrier) : 0
  const prepaid = rounded(order.prepaid + marked)
  const paid = rounded(prepaid + paid_to_carrier)
  if (paid === 0 || amount_total === order.amount_total) return {}
  const isPaid = paid >= amount_total
  // What the marketplace has taken stays, whatever is marked here.
  const byMark = order.payment_reconciled ? marked : 0
  return {
    prepaid,
    prepaid_by_mark: rounded((order.prepaid_by_mark ?? 0) + byMark),
    payment_status: isPaid ? 'paid' : unpaidStatus(order),
    payment_reconciled: isPaid && (order.payment_reconciled || !wasPaid),
  }
}

/**
 * Other quantities: the sum, the commission and the stock follow, and the storekeeper has those lines to do again.
 * `wanted` goes by the lines' `purchase_id`.
 */
export function changeQuantities(store: Store, order: OrderFacts, wanted: ReadonlyMap<number, number>, at: string) {
  const recounted = new Set<number>()
  const lines = order.lines.map((line) => {
    const changed = { ...line, quantity: wanted.get(line.purchase_id ?? 0) ?? line.quantity }
    const fewer = line.quantity - changed.quantity
    if (fewer !== 0) recounted.add(line.id)
    return order.stock_deducted ? moveLine(store, order, changed, fewer, 'order_confirmed', at) : changed
  })
  untick(store, recounted)
  const packed_at = recounted.size > 0 ? null : order.packed_at
  const amount_total = totalOf(lines)
  const sums = { amount_total, ...paidOf(order, amount_total), ...commissionOf(store, order.marketplace, lines) }
  return save(store, order, { lines, packed_at, ...sums }, at)
}

/** Ties a line to an article of the stock; later orders of the same goods from this channel follow. */
export function linkLine(store: Store, order: OrderFacts, line: OrderLineFacts, sku: string, at: string) {
  const { channel_sku: article, name, price, image_url } = line
  const { shop_id, marketplace } = order
  const tieCard = () =>
    article && linkArticle(store, { shop_id, marketplace, article, name, price, image_url }, sku, at)
  // Goods that went to the wrong row with their card are back before any are taken.
  const isOwn = normKey(article) === normKey(sku)
  if (isOwn) tieCard()
  // The chosen article itself is meant, also where its cards had gone to others.
  store.joinedArticle.remove(normKey(sku))
  let linked: OrderLineFacts = {
    ...line,
    sku,
    is_card_match: true,
    unit_cost: line.sku === sku ? line.unit_cost : null,
  }
  const isExchanged = order.customer_return?.is_replaced || beforeUnsent(order).stock_deducted
  const away = line.quantity * (Number(order.stock_deducted) + (isExchanged ? 1 : 0))
  if (away > 0 && line.sku !== sku) {
    // As a sale taken back and made anew: the turnover counts it where it belongs.
    moveLine(store, order, line, away, 'order_confirmed', at)
    linked = moveLine(store, order, linked, -away, 'order_confirmed', at)
  }
  if (!isOwn) tieCard()
  const lines = order.lines.map((one) => (one.id === line.id ? linked : one))
  // What lies in the parcel is the other article's, as long as the parcel is here.
  const isHere = !order.parcel || order.parcel.category === 'created'
  // Goods that the stock did not know are still the same.
  const isRepacked = isHere && rowNow(store, line.sku) && line.sku !== sku && orderPhase(order) !== 'done'
  if (isRepacked) untick(store, new Set([line.id]))
  return save(store, order, isRepacked ? { lines, packed_at: null } : { lines }, at)
}

/** An order of the seller's own is deleted; its goods go back, unless the buyer has them. */
export function deleteOrder(store: Store, order: OrderFacts, at: string) {
  if (order.parcel?.category !== 'delivered') putBack(store, order, 'order_canceled', at)
  store.order.remove(order.id)
  emit(store, 'order.deleted', { order }, at)
}

// Which ФОП ships --------------------------------------------------------------------------------------------------------

export const fopRules = (store: Store) => [...store.fopRule.all()].sort((a, b) => a.position - b.position)

/** The ФОП of the first rule that fits; null when it is the order's own, or no rule fits. */
function ruledShop(store: Store, order: OrderFacts): number | null {
  // The ФОП that was chosen at the counter has taken the money there, so the receipt is its own.
  if (order.marketplace === 'pos') return null
  const rule = fopRules(store).find(
    (one) =>
      store.shop.get(one.shop_id) &&
      (!one.marketplace || one.marketplace === order.marketplace) &&
      (!one.delivery || one.delivery === RULE_DELIVERIES[carrierOf(order)]) &&
      (!one.payment || one.payment === paymentKind(order.payment_option_name)) &&
      (!one.category.trim() ||
        order.lines.some((line) =>
          searchText(`${line.name} ${rowNow(store, line.sku)?.category ?? ''}`).includes(searchText(one.category)),
        )),
  )
  return !rule || rule.shop_id === order.shop_id ? null : rule.shop_id
}
/** Rules never touch a choice by hand, nor an order with a waybill or a receipt. */
export const isFopOpen = (order: OrderFacts): boolean =>
  !order.ttn && !order.fiscal?.fiscal_code && !order.fiscal?.receipt_id && !order.fiscal_prepay?.receipt_id

/** Rules choose anew for the orders of two weeks that are still open to them. */
export function routeByRules(store: Store, now: Date) {
  const since = dayStart(addDays(kyivDay(now), -14))
  for (const order of store.order.all()) {
    if (order.date_created < since || order.fulfill_manual || !isFopOpen(order) || isCanceledStatus(order.status))
      continue
    const fulfill_shop_id = ruledShop(store, order)
    if (fulfill_shop_id !== order.fulfill_shop_id) save(store, order, { fulfill_shop_id }, now.toISOString())
  }
}
