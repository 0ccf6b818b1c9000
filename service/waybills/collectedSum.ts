import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import type { OrderFacts } from '../orders/orderFacts'
import type { Collected } from '../orders/orderParcels'
import { collectedFor } from '../orders/orderPrice'

/** Our own waybill of this number, as it was made. What it collects by now, the orders in its parcel tell. */
export const madeHere = (store: Store, ttn: string): Collected | undefined =>
  store.npWaybill.get(ttn) ?? store.carrierWaybill.get(ttn)

/** What a parcel carries: an order that was cancelled after it had left is still in it. */
export const ordersIn = (store: Store, ttn: string): OrderFacts[] =>
  store.order
    .where('ttn', ttn)
    .filter(({ status, parcel }) => parcel?.category !== 'created' || !isCanceledStatus(status))
/** Whichever order gives such a number up, the others keep the waybill: also one that is cancelled, and may be restored. */
export const isTtnShared = (store: Store, { ttn }: OrderFacts): boolean =>
  ttn !== '' && store.order.where('ttn', ttn).length > 1
/** What the carrier collects for a whole parcel. */
export function collectedByParcel(store: Store, { id, collected }: Collected & { id: string }): number {
  const inside = ordersIn(store, id)
  // One that is cancelled may still be sent.
  const orders = inside.length > 0 ? inside : store.order.where('ttn', id)
  return orders.length > 0 ? sumOf(orders, collectedFor) : collected
}
