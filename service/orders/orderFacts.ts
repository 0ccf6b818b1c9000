import { fullName, normKey, searchText } from '@/core/format'
import { CARRIERS, type CarrierKey, carrierOf } from '@/core/vocab/carriers'
import { channelOf } from '@/core/vocab/channels'
import { isSentBack, type ReturnState } from '@/core/vocab/delivery'
import { orderPhase } from '@/core/vocab/orderPhases'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { paymentKind } from '@/core/vocab/payments'
import {
  areGoodsWithBuyer,
  type CustomerReturnRecord,
  type FiscalReceiptRecord,
  type FopRoutingRule,
  isNpReturnNumber,
  type NpDoorAddress,
  type RawOrder,
  RULE_DELIVERIES,
} from '@/orders/order'
import { dueOf, owedOnDelivery } from '@/waybills/cashOnDelivery'
import { addDays, dayStart, kyivDay } from '../core/days'
import { type Events, emit } from '../core/events'
import type { Store } from '../core/facts'
import { rounded, sumOf } from '../core/money'
import { customerOf } from '../crm/customerFacts'
import type { Issuer } from '../shops/shopFacts'
import { articleNow, linkedCard } from '../stock/cardFacts'
import { channelOfCards, linkArticle } from '../stock/cardLinks'
import { takenKit } from '../stock/kitFacts'
import { withRests } from '../stock/pieceCosts'
import { isStockShared } from '../stock/places'
import { movesFor, orderHolder } from '../stock/soldCosts'
import {
  isLeftToMarketplaces,
  kitBehind,
  type LedgerFacts,
  type LedgerSource,
  moveStock,
  rowNow,
  type StockFacts,
} from '../stock/stockFacts'
import { isToSend } from '../stock/toSend'
import { madeHere, ordersIn } from '../waybills/collectedSum'
import { commissionOf } from './commissions'
import { type Money, type MoneyFacts, moneyTold, type OfMoney, withSeen } from './orderMoney'
import { nextOrderNumber } from './orderNumbers'
import {
  formerOf,
  type OfParcel,
  type ParcelFacts,
  type ParcelNews,
  type Parcels,
  parcelTold,
  presentOf,
  returningOf,
  tell,
  tellPresent,
  withGoods,
  withoutWaybill,
  withWaybill,
} from './orderParcels'
import { reckoned, sumToCollect } from './orderPrice'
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
  /** For `unitCostOf`: the batches of what no purchase tells of. */
  rests?: readonly number[]
  /** The same: what a piece has cost by an earlier version. */
  noted_cost?: number
}

/** One order, as the service keeps it. The list and the card are computed from it. */
export interface OrderFacts extends OfParcel, OfMoney {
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
  /** The conversation that it was agreed in: its buyer may have given somebody else's phone. */
  chat_thread?: number

  delivery_provider: string
  delivery_service_name: string
  delivery_service_id: number | null
  delivery_option_name: string
  delivery_address: string
  np_address: NpDoorAddress | null

  /** All parcels that it has had; of the present one everybody reads in the order itself. */
  parcels: Parcels
  packed_at: string | null
  /** Sold over the counter: the buyer has the goods in his hands. */
  is_handed_over?: boolean
  waybill_printed_at: string | null
  /** The date of its sales waybill: when its goods left, or that of a first copy from before. */
  waybill_day?: string
  /** Its number on the copies that were printed. */
  waybill_no?: string
  /** The ФОП of that waybill, as it was when the goods left. */
  waybill_issuer?: Issuer

  /** The user who has made it by hand. */
  entered_by?: number
  /** When a first sync brought it: what happened to it before is in the marketplace's quantities already. */
  loaded_at?: string

  commission: number | null
  commission_source: 'estimate' | 'none' | 'exact'
  fiscal: FiscalReceiptRecord | null
  has_fiscal_external: boolean

  lines: OrderLineFacts[]
  /** What it costs by itself; `amount_total` is what it costs. */
  price: number
  /** What seller and buyer have agreed on instead. */
  agreed_price?: number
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
    /** Its buyer has some of his money back, or that has never come. */
    'order.refunded': { order: OrderFacts }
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

/** What follows from an order's price, money and parcels is nobody's to write. */
type Followed =
  keyof OfParcel | 'amount_total' | 'payment_status' | 'payment_reconciled' | 'prepaid' | 'paid_to_carrier'
type Change = Partial<Omit<OrderFacts, 'id' | Followed>>
function save(store: Store, order: OrderFacts, change: Change, at: string): OrderFacts {
  const changed = { ...order, ...change, date_modified: at }
  const saved = store.order.put(reckoned(changed))
  if (saved.ttn !== order.ttn || orderPhase(saved) === 'canceled') openBox(store, order, at)
  for (const ttn of new Set([order.ttn, saved.ttn])) keepOwner(store, ttn, at)
  return store.order.get(saved.id) ?? saved
}
/** What leaves a parcel that is packed still lies in the box: the others in it are to be packed anew. */
function openBox(store: Store, { id, ttn, packed_at, parcel }: OrderFacts, at: string) {
  if (!ttn || !packed_at || parcel?.category !== 'created') return
  for (const one of store.order.where('ttn', ttn))
    if (one.id !== id && one.packed_at) store.order.put({ ...one, packed_at: null, date_modified: at })
}
/** One of the orders in a parcel bears its way. When that leaves it before it is sent, the next one does. */
function keepOwner(store: Store, ttn: string, at: string) {
  const inside = ttn ? ordersIn(store, ttn) : []
  const [next] = inside
  if (next?.parcel?.category !== 'created' || inside.some(({ parcel_of }) => !parcel_of)) return
  saveParcel(store, next, { parcel_of: undefined }, at)
  // Also one that is cancelled, and may be restored.
  for (const one of store.order.where('ttn', ttn))
    if (one.id !== next.id) saveParcel(store, one, { parcel_of: next.id }, at)
}

/** The same for news of its present parcel. */
export const saveParcel = (
  store: Store,
  order: OrderFacts,
  news: Partial<ParcelFacts>,
  at: string,
  change: Change = {},
) => save(store, order, { ...change, parcels: tellPresent(order, news) }, at)

/** When the buyer of an order that is done got his goods, as far as anybody has told. */
export const takenAt = ({ parcel, money, date_created }: OrderFacts): string =>
  parcel?.actual_at ?? money.at(-1)?.at ?? date_created

// What happens to an order; each event draws its own consequences ------------------------------------------------------

/** Its payment is told as channels and sellers tell it. */
export type NewOrder = Pick<OrderFacts, 'marketplace' | 'shop_id' | 'status'> &
  Partial<Omit<OrderFacts, 'lines' | 'money' | 'parcels'>> & {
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
      ...line,
      sku,
      channel_sku,
    }
  })
  const amount_total = known.amount_total ?? totalOf(lines)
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
    np_address: null,
    ...parcelTold(known),
    parcels: [parcelTold(known)],
    packed_at: null,
    waybill_printed_at: null,
    amount_total,
    price: amount_total,
    payment_option_name: '',
    money: moneyTold({ ...known, amount_total }, known.date_created ?? at),
    is_payment_awaited: Boolean(known.payment_status),
    payment_status: '',
    payment_reconciled: false,
    prepaid: 0,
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
  const kept = store.order.put(reckoned(order))
  return announce(store, 'order.arrived', { order: phase === 'canceled' ? kept : takeFromStock(store, kept, at) }, at)
}

export const lineTotal = ({ price, quantity }: Pick<OrderLineFacts, 'price' | 'quantity'>) => rounded(price * quantity)
/** Each line is rounded before they are added, so that receipts and waybills add up. */
export const totalOf = (lines: readonly Pick<OrderLineFacts, 'price' | 'quantity'>[]) => sumOf(lines, lineTotal)

/** The goods are promised to this order: they leave the shared stock, once. */
function takeFromStock(store: Store, order: OrderFacts, at: string): OrderFacts {
  if (order.stock_deducted) return order
  for (const line of order.lines) moveLine(store, order, line, -line.quantity, 'order_confirmed', at)
  const lines = order.lines.map((line) => withRests(store, order, line, at))
  return save(store, order, { lines, parcels: withGoods(order) }, at)
}
/** An order that is to be sent anew needs its goods again, but for those that the buyer has sent back. */
const promiseGoods = (store: Store, order: OrderFacts, at: string) =>
  orderPhase(order) === 'canceled' || order.customer_return?.state === 'received'
    ? order
    : takeFromStock(store, order, at)
/** Typed, in a file or bought. What a marketplace tells of its goods, nobody has counted on the shelf. */
const isOwnCount = ({ source, note, is_purchase }: LedgerFacts) =>
  is_purchase || (source === 'initial_import' ? note !== '' : source !== 'reconcile')
/**
 * What is sold and not sent yet lies among the pieces that were counted, and its orders take it from there: a set that was
 * sold as a thing of its own until now its parts, and what a first load has brought from a count that is older.
 */
export function takeUnsent(store: Store, at: string, load?: Place & { started_at: string }) {
  function isUntaken(order: OrderFacts, row: StockFacts): boolean {
    const holder = orderHolder(order.id)
    if (!isStockShared(store) || isLeftToMarketplaces(store, row) || takenKit(store, holder, row.id)) return false
    if (kitBehind(store, row.id)) return true
    const isOfLoad = order.loaded_at && order.shop_id === load?.shop_id && order.marketplace === load.marketplace
    if (!isOfLoad || movesFor(store, holder, row).length > 0) return false
    // Sales are no count, and what its cards have told meanwhile may have left it as it was.
    const counts = store.ledger.where('sku', row.id).filter(({ holder }) => !holder)
    const isSince = ({ created_at }: LedgerFacts) => created_at >= load.started_at
    const isCount = (entry: LedgerFacts) => row.listed_qty !== undefined || isOwnCount(entry)
    const isCounted = counts.some((entry) => !isSince(entry) && isCount(entry))
    return isCounted && sumOf(counts.filter(isSince), ({ delta }) => delta) === 0
  }
  for (const order of store.order.all().filter(isToSend)) {
    const untaken = order.lines.filter(({ sku }) => {
      const row = rowNow(store, sku)
      return row && isUntaken(order, row)
    })
    for (const line of untaken) moveLine(store, order, line, -line.quantity, 'order_confirmed', at)
  }
}
function moveLine(
  store: Store,
  order: OrderFacts,
  line: OrderLineFacts,
  delta: number,
  source: LedgerSource,
  at: string,
) {
  if (!line.sku || (order.loaded_at && at < order.loaded_at)) return
  moveStock(store, articleNow(store, line.sku), delta, {
    at,
    source,
    order: ledgerOrder(order),
    article: line.channel_sku,
    isLoaded: order.loaded_at !== undefined,
    isHandedOver: order.is_handed_over || order.marketplace === 'pos',
  })
}

/** The goods lie on the shelf again, to be packed anew; a second call changes nothing. */
function putBack(
  store: Store,
  order: OrderFacts,
  source: LedgerSource,
  at: string,
  news: Partial<ParcelFacts> = {},
): OrderFacts {
  if (!order.stock_deducted) return saveParcel(store, order, news, at)
  for (const line of order.lines) moveLine(store, order, line, line.quantity, source, at)
  untick(store, new Set(order.lines.map(({ id }) => id)))
  // A parcel from the buyer can't bring them once more.
  const here = { stock_deducted: false, customer_return: null, ...news }
  return announce(store, 'order.restocked', { order: saveParcel(store, order, here, at, { packed_at: null }) }, at)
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
export const isComingBack = (order: OrderFacts) => presentOf(order).customer_return !== null

/** The buyer has had goods of this order before the present ones: its status may still tell of those. */
export const isSentAnew = (order: OrderFacts) => {
  const now = presentOf(order)
  return order.parcels.some((one) => one !== now && (one.customer_return || one.stock_deducted))
}

/** A new status, wherever it comes from. */
export function changeStatus(store: Store, order: OrderFacts, status: string | number, at: string): OrderFacts {
  const changed = saveStatus(store, order, status, at)
  if (String(status) === String(order.status)) return changed
  return announce(store, 'order.status', { order: changed, before: order.status }, at)
}

/** Another order's goods are in the same parcel, which goes on to the buyer with all that is in it. */
const isCarriedOn = (store: Store, order: OrderFacts) =>
  ['in_transit', 'arrived'].includes(order.parcel?.category ?? '') &&
  store.order.where('ttn', order.ttn).some((one) => one.id !== order.id && orderPhase(one) !== 'canceled')

/** The goods of a cancelled order go back, unless a parcel still has to bring them. */
function takeBack(store: Store, order: OrderFacts, at: string, isFetched = false): OrderFacts {
  if (!order.stock_deducted || isCarriedOn(store, order)) return order
  const isWithBuyer = isFetched || order.parcel?.category === 'delivered' || isComingBack(order)
  const awaited = isWithCarrier(order) ? 'back_in_transit' : isWithBuyer ? 'handed_over' : null
  // Goods that are to go in a new parcel may still be on their way back in the former one.
  const { takes_former_goods, parcel } = presentOf(order)
  const former = takes_former_goods && parcel?.category === 'created' ? formerOf(order) : undefined
  const return_state = order.return_state ?? former?.return_state ?? awaited
  // Those that were cancelled before have waited for this one.
  if (return_state === 'back_in_transit')
    for (const one of store.order.where('ttn', order.ttn))
      if (one.id !== order.id && one.stock_deducted && !one.return_state) saveParcel(store, one, { return_state }, at)
  return return_state ? saveParcel(store, order, { return_state }, at) : putBack(store, order, 'order_canceled', at)
}

function saveStatus(store: Store, order: OrderFacts, status: string | number, at: string): OrderFacts {
  const before = orderPhase(order)
  const changed = save(store, order, { status }, at)
  const phase = orderPhase(changed)
  // What is cancelled at the counter, is given back there.
  const isFetched = before === 'done' && !order.is_handed_over && order.marketplace !== 'pos'
  if (phase === 'canceled') return before === 'canceled' ? changed : takeBack(store, changed, at, isFetched)
  if (before === 'canceled') {
    // Its parcel has come back: the next one needs a waybill of its own.
    const { return_state, stock_deducted, parcel } = order
    const isNext = parcel?.category === 'created'
    const isBack = !isNext && (return_state === 'received_back' || (!stock_deducted && isSentBack(parcel?.category)))
    // Whoever has it after all, was brought it by that parcel.
    const isKept = phase === 'done' && parcel?.category === 'delivered'
    const unsent = order.ttn && isBack && !isKept ? removeWaybill(store, changed, at) : changed
    // What was to be sent has been taken out of its box.
    const isToSend = !parcel || isNext
    const restored = saveParcel(store, unsent, { return_state: null }, at, isToSend ? { packed_at: null } : {})
    return promiseGoods(store, restored, at)
  }
  if (phase !== 'done') return changed
  const commission_source = changed.commission_source === 'estimate' ? 'exact' : changed.commission_source
  return save(store, changed, { commission_source }, at)
}

interface NewWaybill {
  ttn: string
  /** `nova_poshta`, `ukr_poshta`, `rozetka_delivery`, `meest`, `justin` or `other`. */
  delivery_type: string
  provider?: string
  /** Left out where the carrier does not tell. */
  is_delivery_paid_by_seller?: boolean
  delivery_cost?: number | null
  scheduled_at?: string
  /** What the carrier's own record adds to the order's. */
  raw?: RawOrder
  parcel_of?: number
  /** The seller has typed what it collects, and so what the order costs. */
  agreed_price?: number
  /** What is known of it already. */
  parcel?: ParcelNews | null
  ttn_printed?: boolean
}

/** The order's own record, without what the carrier of its last waybill has added. */
function ofChannel({ rz_delivery_state: _rz, meest_state: _meest, ukrposhta_state: _up, ...raw }: RawOrder): RawOrder {
  return raw
}

/** A number that was typed in and is taken off was wrong, and told of another's money, unless the goods come back. */
function withoutWrong(order: OrderFacts): Money {
  const { ttn, parcel_of, money, collected } = order
  const isRight = !ttn || parcel_of || isComingBack(order) || collected !== undefined
  return isRight ? money : money.filter(({ of }) => of !== ttn)
}

/** An order gets its waybill, made here or typed in by hand. */
export function attachWaybill(store: Store, order: OrderFacts, waybill: NewWaybill, at: string): OrderFacts {
  const { ttn, delivery_type, parcel_of, is_delivery_paid_by_seller, delivery_cost = order.delivery_cost } = waybill
  const { delivery_provider, fiscal } = order
  // A receipt that was taken back belongs to what was sent before: this sale has none yet, unless from elsewhere.
  const isOfFormer = fiscal?.returned && !fiscal.external
  const parcel = waybill.parcel ?? {
    category: 'created',
    label: 'Накладну створено',
    scheduled_at: waybill.scheduled_at ?? null,
  }
  const ttn_printed = waybill.ttn_printed || parcel.category !== 'created'
  const own = madeHere(store, ttn)
  // Who joins a parcel later than its label was printed, is not on it: the carrier takes nothing for that order.
  const joined = ttn_printed
    ? { collected: 0, typed: { sum: 0, owed: owedOnDelivery(order) } }
    : { collected: sumToCollect(order), typed: undefined }
  const made = {
    ...{ ttn, ttn_delivery_type: delivery_type, ttn_created_at: at, ttn_printed },
    ...{ parcel_of, parcel, delivery_cost, is_delivery_paid_by_seller },
    ...(parcel_of && own ? joined : { collected: own?.collected, typed: own?.typed }),
    // It goes to the buyer, whatever has become of an earlier one.
    return_state: null,
    changed: { delivery_provider, ...(isOfFormer && { fiscal }) },
  }
  const isOtherBox = parcel_of !== undefined || (order.ttn !== '' && order.ttn_printed)
  const parcels = withWaybill(order, made)
  const change = {
    parcels,
    agreed_price: waybill.agreed_price ?? order.agreed_price,
    money: withoutWrong(order),
    delivery_provider: waybill.provider ?? delivery_provider,
    fiscal: isOfFormer ? null : fiscal,
    raw: { ...ofChannel(order.raw), ...waybill.raw },
    // Others are to be packed while the buyer still has the first ones. And its box bears another number, or none.
    ...((isOtherBox || (order.stock_deducted && isComingBack(order))) && { packed_at: null }),
  }
  const shipped = takeFromStock(store, save(store, order, change, at), at)
  return announce(store, 'waybill.made', { order: shipped }, at)
}

/** The waybill is taken off. What it has changed of the order holds again where it was never used, or its parcel is back. */
export function removeWaybill(store: Store, order: OrderFacts, at: string): OrderFacts {
  const now = presentOf(order)
  const isUnsent = now.parcel?.category === 'created'
  const isHere = isUnsent || (isSentBack(now.parcel?.category) && !now.stock_deducted)
  // The buyer has had others before, so these were taken from the shelf beside them.
  const former = now.takes_former_goods ? undefined : formerOf(order)
  const isCanceled = orderPhase(order) === 'canceled'
  const isShared = order.ttn !== '' && ordersIn(store, order.ttn).some(({ id }) => id !== order.id)
  // What is in a parcel that has left, is told by that while it still has its number.
  const awaited = isCanceled && !isUnsent ? takeBack(store, order, at) : order
  const unpacked = isUnsent && former ? putBack(store, order, 'order_canceled', at) : awaited
  const { delivery_provider = order.delivery_provider, fiscal = null } = (isHere && now.changed) || {}
  const change = {
    parcels: withoutWaybill(unpacked),
    money: withoutWrong(order),
    delivery_provider,
    fiscal: order.fiscal ?? fiscal,
    raw: ofChannel(order.raw),
    // The box bears the number that is taken off, or is the other orders'.
    ...(isUnsent && (order.ttn_printed || isShared) && { packed_at: null }),
  }
  const unsent = save(store, unpacked, change, at)
  const kept = isCanceled ? takeBack(store, unsent, at) : promiseGoods(store, unsent, at)
  const removed = announce(store, 'waybill.removed', { order: kept, ttn: order.ttn }, at)
  return former ? withFormer(store, removed, former.ttn, at) : removed
}

/** The buyer keeps what he has, and nothing is sent instead: that parcel is the order's again, and its price. */
function withFormer(store: Store, order: OrderFacts, ttn: string, at: string): OrderFacts {
  const now = presentOf(order)
  const isKept = now.ttn === ttn && now.parcel?.category === 'delivered' && !order.customer_return
  if (!isKept || !now.is_off || orderPhase(order) === 'canceled') return order
  return saveParcel(store, order, { is_off: false }, at, { agreed_price: now.amount_total ?? order.agreed_price })
}

/** What was sent instead is refused and back, and the buyer keeps what he had: it is nothing of this sale. */
function withoutRefused(store: Store, order: OrderFacts, at: string): OrderFacts {
  const isKept = !order.customer_return && orderPhase(order) !== 'canceled' && formerOf(order)?.stock_deducted
  const isBack = isSentBack(order.parcel?.category) && !order.stock_deducted
  return isKept && isBack ? removeWaybill(store, order, at) : order
}

/** Labels of these waybills were printed. */
export function markLabelsPrinted(store: Store, numbers: readonly string[], at: string) {
  for (const order of numbers.flatMap((number) => store.order.where('ttn', number)))
    if (!order.ttn_printed)
      emit(store, 'label.printed', { order: saveParcel(store, order, { ttn_printed: true }, at) }, at)
}

/** News of the parcel. A refused one travels back; once it is received back, its goods are in stock again. */
export function trackParcel(store: Store, order: OrderFacts, news: ParcelNews, at: string): OrderFacts {
  // A cancelled order's goods may have gone on with another one's, and the buyer has taken both.
  const isTaken = news.category === 'delivered' && order.stock_deducted && orderPhase(order) === 'canceled'
  const return_state = news.category === 'refused' ? 'back_in_transit' : isTaken ? 'handed_over' : order.return_state
  const tracked = saveParcel(store, order, { parcel: { ...order.parcel, ...news }, return_state }, at)
  return announce(store, 'order.parcel', { order: tracked, before: order.parcel }, at)
}
export function trackReturn(
  store: Store,
  order: OrderFacts,
  state: ReturnState,
  at: string,
  isManualOnly = false,
): OrderFacts {
  if (state !== 'received_back' || isManualOnly) return saveParcel(store, order, { return_state: state }, at)
  const parcel = { ...order.parcel, ...HANDED_BACK }
  const returned = putBack(store, order, 'order_canceled', at, { return_state: null, parcel })
  return withoutRefused(store, announce(store, 'order.parcel', { order: returned, before: order.parcel }, at), at)
}
/** The seller took the parcel back before the carrier said so. */
export function returnByHand(store: Store, order: OrderFacts, at: string): OrderFacts {
  const isToSend = !order.ttn && orderPhase(order) !== 'canceled'
  const return_state = isToSend ? null : 'received_back'
  const parcel = isWithCarrier(order) ? { ...order.parcel, ...HANDED_BACK } : presentOf(order).parcel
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
  const started = saveParcel(store, order, { customer_return }, at)
  return now ? receiveCustomerReturn(store, started, at) : announce(store, 'order.sentBack', { order: started }, at)
}
export function receiveCustomerReturn(store: Store, order: OrderFacts, at: string): OrderFacts {
  const back = returningOf(order)
  if (back?.customer_return?.state !== 'waiting') return order
  const np_status = back.customer_return.np_status && 'Відправлення отримано'
  const customer_return = { ...back.customer_return, state: 'received' as const, received_at: at, np_status }
  if (back === presentOf(order)) return putBack(store, order, 'customer_return', at, { customer_return })
  // The order stays the sale of what was sent instead.
  for (const line of order.lines) moveLine(store, order, line, line.quantity, 'customer_return', at)
  const parcels = tell(order, back, { customer_return, stock_deducted: false })
  return announce(store, 'order.restocked', { order: save(store, order, { parcels }, at) }, at)
}
/** News of the parcel that the buyer has sent. */
export function trackCustomerReturn(store: Store, order: OrderFacts, np_status: string, at: string): OrderFacts {
  const back = returningOf(order)
  if (!back?.customer_return) return order
  return save(
    store,
    order,
    { parcels: tell(order, back, { customer_return: { ...back.customer_return, np_status } }) },
    at,
  )
}

/** The buyer has sent nothing back after all: what was taken in by mistake is his again. */
export function dropCustomerReturn(store: Store, order: OrderFacts, at: string): OrderFacts {
  const wasReceived = order.customer_return?.state === 'received'
  const gone = wasReceived ? takeFromStock(store, order, at) : order
  const back = returningOf(gone)
  if (!back) return order
  // Those of a cancelled order are still to come back.
  const awaited = wasReceived && orderPhase(gone) === 'canceled' ? takeBack(store, gone, at) : gone
  const parcels = tell(awaited, returningOf(awaited) ?? back, { customer_return: null })
  const kept = withFormer(store, withoutRefused(store, save(store, awaited, { parcels }, at), at), back.ttn, at)
  return wasReceived ? announce(store, 'order.kept', { order: kept }, at) : kept
}

/** Money comes for the order; `known` is what had come before, where this takes the place of some of it. */
export function receiveMoney(
  store: Store,
  order: OrderFacts,
  seen: Omit<MoneyFacts, 'at'>,
  at: string,
  known = order.money,
): OrderFacts {
  const money = withSeen({ ...order, money: known }, { ...seen, at })
  const paid = save(store, order, { money }, at)
  if (paid.payment_status !== 'paid')
    return seen.by === 'carrier' ? paid : announce(store, 'order.prepaid', { order: paid }, at)
  return order.payment_status === 'paid' ? paid : announce(store, 'order.paid', { order: paid }, at)
}
/** Seller and buyer have agreed on this price, and so much has come for it. */
export function agreeOn(store: Store, order: OrderFacts, agreed_price: number, money: Money, at: string): OrderFacts {
  const agreed = save(store, order, { agreed_price, money }, at)
  const isPaidNow = agreed.payment_status === 'paid' && order.payment_status !== 'paid'
  return isPaidNow ? announce(store, 'order.paid', { order: agreed }, at) : agreed
}
/** All that it still owes has come. */
export const receiveRest = (store: Store, order: OrderFacts, by: MoneyFacts['by'], at: string): OrderFacts =>
  receiveMoney(store, order, { by, sum: dueOf(order) }, at)

/** Packed, or unpacked again; one that is so already keeps its time. */
export function packOrder(store: Store, order: OrderFacts, isPacked: boolean, at: string): OrderFacts {
  if (Boolean(order.packed_at) === isPacked) return order
  const marked = save(store, order, { packed_at: isPacked ? at : null }, at)
  return isPacked ? announce(store, 'order.packed', { order: marked }, at) : marked
}

/** Any other change of an order's own fields. */
export const editOrder = save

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
    if (order.stock_deducted) moveLine(store, order, changed, fewer, 'order_confirmed', at)
    return changed
  })
  untick(store, recounted)
  const packed_at = recounted.size > 0 ? null : order.packed_at
  const price = totalOf(lines)
  return save(store, order, { lines, packed_at, price, ...commissionOf(store, order.marketplace, lines) }, at)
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
  const known = line.sku === sku ? line : { ...line, rests: undefined, noted_cost: undefined }
  let linked: OrderLineFacts = { ...known, sku, is_card_match: true }
  const away = line.quantity * order.parcels.filter(({ stock_deducted }) => stock_deducted).length
  if (away > 0 && line.sku !== sku) {
    // As a sale taken back and made anew: the turnover counts it where it belongs.
    moveLine(store, order, line, away, 'order_confirmed', at)
    moveLine(store, order, linked, -away, 'order_confirmed', at)
    linked = withRests(store, order, linked, at)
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
  if (!areGoodsWithBuyer({ ...order, delivery_status: order.parcel })) putBack(store, order, 'order_canceled', at)
  store.order.remove(order.id)
  openBox(store, order, at)
  keepOwner(store, order.ttn, at)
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

/** Rules choose anew for the orders of two weeks that are still open to them: money that has come is its ФОП's income. */
export function routeByRules(store: Store, now: Date) {
  const since = dayStart(addDays(kyivDay(now), -14))
  for (const order of store.order.all()) {
    const isOpen = isFopOpen(order) && !order.fulfill_manual && order.money.length === 0
    if (order.date_created < since || !isOpen || isCanceledStatus(order.status)) continue
    const fulfill_shop_id = ruledShop(store, order)
    if (fulfill_shop_id !== order.fulfill_shop_id) save(store, order, { fulfill_shop_id }, now.toISOString())
  }
}
