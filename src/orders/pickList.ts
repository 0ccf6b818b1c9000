/** What the storekeeper takes from the shelves for the chosen orders. */
export interface PickItemRecord {
  name: string
  sku: string
  image: string
  qty: number
  ttns: string[]
  order_keys: string[]
  /** In how many of the orders the product occurs. */
  orders: number
  cost?: number | null
  cost_sum?: number | null
}
export type PickLineRecord = Pick<PickItemRecord, 'name' | 'sku' | 'image' | 'qty' | 'cost' | 'cost_sum'>
export interface PickOrderRecord {
  key: string
  id: number
  local_no: number | null
  shop_id: number
  ttn: string
  carrier: string
  /** Who prints the label: Nova Poshta, Rozetka Delivery, Ukrposhta, Meest; empty: only the marketplace's cabinet. */
  print: 'np' | 'rd' | 'up' | 'meest' | ''
  up_uuid?: string
  mkt_label: string
  qty: number
  note: string
  /** What the buyer has written to the order. */
  buyer_note?: string
  items: PickLineRecord[]
  /** The numbers of several orders that travel in one parcel; no server tells it. */
  joined_no?: string
}
export interface PickLinkRecord {
  id: number
  url: string
  created_at: string
  expires_at: string
  revoked: boolean
  expired: boolean
  orders: number
  orders_packed: number
  order_keys: string[]
  /** "o" and the position in `order_keys`: true once that order is packed. */
  packed: Record<string, boolean>
}
export interface PickListRecord {
  orders: number
  items: PickItemRecord[]
  by_order: PickOrderRecord[]
  total_qty: number
  /** Absent for those who may not see purchase costs: then no cost is shown anywhere. */
  cost_total?: number
  cost_missing?: number
  skipped_canceled: number
  link: PickLinkRecord | null
}

export function carrierByTtn(list: PickListRecord | null | undefined): Map<string, string> {
  return new Map((list?.by_order ?? []).filter((one) => one.ttn && one.carrier).map((one) => [one.ttn, one.carrier]))
}
export function ttnWithCarrier(ttn: string, carriers: ReadonlyMap<string, string>): string {
  const carrier = carriers.get(ttn)
  return carrier ? `${ttn} (${carrier})` : ttn
}
export const pickOrderNo = (order: Pick<PickOrderRecord, 'id' | 'local_no' | 'joined_no'>): string =>
  order.joined_no || `№${order.local_no || order.id}`

export const buyersNote = ({ buyer_note }: Pick<PickOrderRecord, 'buyer_note'>) =>
  buyer_note ? `Покупець: ${buyer_note}` : ''
/** All that whoever packs the order has to read. */
export const packingNotes = (order: Pick<PickOrderRecord, 'note' | 'buyer_note'>): string[] =>
  [buyersNote(order), order.note].filter(Boolean)

/** The notes of the orders that hold a product; each is named when there are several orders. */
export function orderNotesFor(item: Pick<PickItemRecord, 'order_keys'>, list: PickListRecord): string[] {
  const keys = item.order_keys
  return keys.flatMap((key) => {
    const order = list.by_order.find((one) => one.key === key)
    if (!order) return []
    const whose = keys.length > 1 ? `${order.ttn || pickOrderNo(order)}: ` : ''
    return packingNotes(order).map((note) => whose + note)
  })
}

export const isActiveLink = (link: PickLinkRecord | null | undefined): link is PickLinkRecord =>
  Boolean(link && !link.revoked && !link.expired)
/** Packed marks go by the order's position in the link. */
export function isPackedInLink(link: PickLinkRecord | null | undefined, key: string): boolean {
  if (!isActiveLink(link)) return false
  const position = link.order_keys.indexOf(key)
  return position >= 0 && link.packed[`o${position}`] === true
}

export const PICKING_VIEWS = [
  ['orders', 'По замовленнях'],
  ['items', 'По товарах'],
] as const
export type PickView = (typeof PICKING_VIEWS)[number][0]
/** An order may have nothing to collect: no view and no printout shows it. */
export const pickedOrders = (list: PickListRecord): PickOrderRecord[] =>
  list.by_order.filter((order) => order.items.length > 0)

/** What the storekeeper's own page shows: no prices, no buyers. */
export interface PickPageRecord {
  expires_at: string
  orders: PickPageOrder[]
}
export interface PickPageOrder
  extends Pick<
    PickOrderRecord,
    'id' | 'local_no' | 'ttn' | 'carrier' | 'mkt_label' | 'qty' | 'note' | 'buyer_note' | 'joined_no'
  > {
  /** Since the link was made: nothing is to be sent. */
  canceled: boolean
  packed: boolean
  items: (Pick<PickLineRecord, 'name' | 'sku' | 'image' | 'qty'> & { id: number; taken: boolean })[]
}
/** Ticks, by the order's and the line's id: as often as they are sent, they say the same. */
export interface PickMarks {
  packed: Record<number, boolean>
  taken: Record<number, boolean>
}
