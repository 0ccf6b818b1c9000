import { isSentBack, type ReturnState } from '@/core/vocab/delivery'
import type { CustomerReturnRecord, FiscalReceiptRecord } from '@/orders/order'

// An order's parcels are a list, the oldest first. Each tells of itself alone: its number, where it is and where its goods
// are. What an order says of its waybill, its goods and their return is what the present one of them says.

/** What the carrier says of a parcel. */
export interface ParcelNews {
  category: 'created' | 'in_transit' | 'arrived' | 'delivered' | 'refused' | 'returned'
  label: string
  scheduled_at?: string | null
  actual_at?: string | null
  /** First day of paid storage at the branch, and what it has cost so far. */
  paid_from?: string | null
  storage_price?: number
}

/** The waybill of a parcel; its number is empty while the goods wait for one. */
export interface WaybillFacts {
  ttn: string
  ttn_delivery_type: string
  ttn_created_at: string | null
  ttn_printed: boolean
  /** The other order of the same buyer in whose parcel its goods travel. */
  parcel_of?: number
  parcel: ParcelNews | null
  /** What it collects for the order, which follows from that until it leaves. Nobody knows of a number made elsewhere. */
  collected?: number
  typed?: TypedSum
}
/** The carrier collects another sum than the buyer owes: he pays the rest otherwise, or has it back. */
export interface TypedSum {
  sum: number
  owed: number
}

/** What the seller has had a new waybill collect. */
export interface Collected {
  collected: number
  typed?: TypedSum
}

export interface ParcelFacts extends WaybillFacts {
  delivery_cost: number | null
  /** Known only of a waybill that was made here. */
  is_delivery_paid_by_seller?: boolean
  /** Its goods have left the shelf, and are not back. */
  stock_deducted: boolean
  stock_returned_manually_at: string | null
  /** It is on its way back to the seller. */
  return_state: ReturnState | null
  /** The buyer sends its goods back, or has done so. */
  customer_return: CustomerReturnRecord | null

  /** Its waybill was taken off after it had left, or another one is the order's by now. */
  is_off?: boolean
  /** It was made while the one before it was on its way, and takes the same goods. */
  takes_former_goods?: boolean
  /** What the order cost with it, before the next one. */
  amount_total?: number
  /** What its waybill has changed of the order: that holds again when it is thrown away. */
  changed?: { delivery_provider?: string; fiscal?: FiscalReceiptRecord | null }
}
export type Parcels = readonly ParcelFacts[]
/** What an order says of its present one. */
export type OfParcel = Omit<ParcelFacts, 'is_off' | 'takes_former_goods' | 'amount_total' | 'changed'>
interface WithParcels {
  parcels: Parcels
}

export const NO_WAYBILL: WaybillFacts = {
  ttn: '',
  ttn_delivery_type: '',
  ttn_created_at: null,
  ttn_printed: false,
  parcel_of: undefined,
  parcel: null,
  collected: undefined,
  typed: undefined,
}
const TO_SEND: ParcelFacts = {
  ...NO_WAYBILL,
  delivery_cost: null,
  stock_deducted: false,
  stock_returned_manually_at: null,
  return_state: null,
  customer_return: null,
}
/** The parcel that an order tells of. */
export function parcelTold(order: Partial<OfParcel>): ParcelFacts {
  const { ttn, ttn_delivery_type, ttn_created_at, ttn_printed, parcel_of, parcel, ...rest } = { ...TO_SEND, ...order }
  const { collected, typed } = rest
  const { delivery_cost, is_delivery_paid_by_seller, stock_deducted, stock_returned_manually_at } = rest
  return {
    ...{ ttn, ttn_delivery_type, ttn_created_at, ttn_printed, parcel_of, parcel, collected, typed },
    ...{ delivery_cost, is_delivery_paid_by_seller, stock_deducted, stock_returned_manually_at },
    ...{ return_state: rest.return_state, customer_return: rest.customer_return },
  }
}

/** It came back, or its goods have gone on in another: nothing is to be heard of it any more. */
const isOver = ({ is_off, stock_deducted, customer_return }: ParcelFacts) =>
  Boolean(is_off && !stock_deducted && !customer_return)
/** The newest of which there is still something to tell. */
export const presentOf = ({ parcels }: WithParcels): ParcelFacts =>
  parcels.findLast((one) => !isOver(one)) ?? parcels.at(-1) ?? TO_SEND
/** The one that is the order's again when the present one is thrown away. */
export function formerOf(order: WithParcels): ParcelFacts | undefined {
  const now = presentOf(order)
  const before = order.parcels.slice(0, Math.max(0, order.parcels.indexOf(now)))
  return now.takes_former_goods ? before.at(-1) : before.findLast((one) => !isOver(one))
}
/** Whose goods the buyer sends back: the present parcel's, or those for which others were sent instead. */
export function returningOf(order: WithParcels): ParcelFacts | undefined {
  const now = presentOf(order)
  return now.customer_return ? now : order.parcels.findLast((one) => one.customer_return?.state === 'waiting')
}

/** The list with this news of one of them. */
export const tell = ({ parcels }: WithParcels, parcel: ParcelFacts, news: Partial<ParcelFacts>): Parcels =>
  parcels.map((one) => (one === parcel ? { ...one, ...news } : one))
export const tellPresent = (order: WithParcels, news: Partial<ParcelFacts>): Parcels =>
  tell(order, presentOf(order), news)
/** Goods are taken from the shelf, for a next parcel where the others are over. */
export function withGoods(order: WithParcels): Parcels {
  const now = presentOf(order)
  return isOver(now)
    ? [...order.parcels, { ...TO_SEND, delivery_cost: now.delivery_cost, stock_deducted: true }]
    : tellPresent(order, { stock_deducted: true, stock_returned_manually_at: null })
}

/** A waybill is made. It is that of the goods that wait for one, unless the parcel before it has a story of its own. */
export function withWaybill(
  order: WithParcels & { amount_total: number },
  made: Partial<ParcelFacts> & WaybillFacts,
): Parcels {
  const now = presentOf(order)
  // It was taken off by mistake, and goes on.
  if (now.is_off && now.ttn === made.ttn) return tellPresent(order, { is_off: false })
  const isAtEnd = now.parcel?.category === 'delivered' || isSentBack(now.parcel?.category)
  if (!(isAtEnd || now.is_off || now.customer_return)) {
    // A corrected number is still the same parcel's: who pays for its way stays.
    const hasLeft = now.parcel !== null && now.parcel.category !== 'created'
    const { is_delivery_paid_by_seller = hasLeft ? now.is_delivery_paid_by_seller : undefined } = made
    return tellPresent(order, { ...made, is_delivery_paid_by_seller, changed: { ...made.changed, ...now.changed } })
  }
  const takes_former_goods = now.stock_deducted && !now.customer_return
  const { amount_total } = order
  const former = { is_off: true, amount_total, stock_deducted: now.stock_deducted && !takes_former_goods }
  return [
    ...tellPresent(order, former),
    { ...TO_SEND, ...made, takes_former_goods, stock_deducted: takes_former_goods },
  ]
}

/** The present parcel's waybill is taken off. One that was never sent is thrown away, and the one before it tells again. */
export function withoutWaybill(order: WithParcels): Parcels {
  const now = presentOf(order)
  // Whose goods are here, is on its way back no longer.
  const return_state = now.stock_deducted ? now.return_state : null
  if (now.parcel?.category !== 'created') return tellPresent(order, { is_off: true, return_state })
  const former = formerOf(order)
  if (!former) return tellPresent(order, { ...NO_WAYBILL, changed: undefined })
  const parcels = order.parcels.filter((one) => one !== now)
  if (!now.takes_former_goods) return parcels
  // They are the same goods, also where the buyer has sent them back since.
  const { stock_deducted, customer_return } = now
  return tell({ parcels }, former, {
    stock_deducted,
    customer_return,
    return_state: stock_deducted ? former.return_state : null,
  })
}

/** The order with what its present parcel says, for everybody who reads it. */
export function withParcel<Order extends WithParcels & OfParcel>(order: Order): Order {
  const now = presentOf(order)
  const shown = parcelTold({ ...now, ...(now.is_off && NO_WAYBILL) })
  return { ...order, ...shown, customer_return: returningOf(order)?.customer_return ?? null }
}
