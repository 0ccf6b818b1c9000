import { type PickListRecord, type PickOrderRecord, packingNotes, pickedOrders, pickOrderNo } from './pickList'

interface Joinable
  extends Pick<PickOrderRecord, 'id' | 'local_no' | 'ttn' | 'mkt_label' | 'qty' | 'note' | 'buyer_note' | 'joined_no'> {
  items: readonly unknown[]
  canceled?: boolean
}
/** One number is one parcel: its orders stand together, in place of the first. What was cancelled goes into none. */
export function parcelsOf<Order extends Joinable>(orders: readonly Order[]): Order[][] {
  const parcels = new Map<string | number, Order[]>()
  for (const order of orders) {
    const key = order.canceled || !order.ttn ? order.id : order.ttn
    parcels.set(key, [...(parcels.get(key) ?? []), order])
  }
  return [...parcels.values()]
}
/** The orders of one parcel as the one that is packed. */
export function joinedOrder<Order extends Joinable>(orders: readonly Order[]): Order {
  const [first, ...others] = orders
  if (!first) throw new Error('No parcel is without orders')
  if (others.length === 0) return first
  return {
    ...first,
    local_no: null,
    joined_no: orders.map(pickOrderNo).join(' і '),
    mkt_label: [...new Set(orders.map((one) => one.mkt_label))].join(', '),
    qty: orders.reduce((sum, { qty }) => sum + qty, 0),
    note: orders.flatMap((one) => packingNotes(one).map((note) => `${pickOrderNo(one)}: ${note}`)).join('\n'),
    buyer_note: undefined,
    items: orders.flatMap(({ items }) => items),
  }
}

export const pickedParcels = (list: PickListRecord): PickOrderRecord[] => parcelsOf(pickedOrders(list)).map(joinedOrder)
