import { isCashOnDelivery } from '@/core/vocab/payments'
import { owedOnDelivery } from '@/waybills/cashOnDelivery'
import type { Store } from '../core/facts'
import type { Collection } from '../core/store'
import type { OrderFacts } from '../orders/orderFacts'

export interface Collected {
  /** What the buyer pays when he takes the parcel. */
  collected: number
  /** The seller's own sum in place of the order's, and what the buyer owed when it was chosen. */
  chosen?: { sum: number; owed: number }
}

/** What the order has its parcel collect. */
export const sumToCollect = (order: OrderFacts): number =>
  isCashOnDelivery(order.payment_option_name) ? owedOnDelivery(order) : 0

/** For a new waybill: it collects this sum. */
export const collecting = (order: OrderFacts, sum: number): Collected => ({
  collected: sum,
  ...(sum !== sumToCollect(order) && { chosen: { sum, owed: owedOnDelivery(order) } }),
})

/** Our own waybill of the order's parcel. A number that was typed in has none. */
export const waybillOf = (store: Store, { ttn }: OrderFacts): Collected | undefined =>
  store.npWaybill.get(ttn) ?? store.carrierWaybill.get(ttn)
/** What the buyer pays when he takes the order's parcel. */
export const collectedFor = (store: Store, order: OrderFacts): number =>
  waybillOf(store, order)?.collected ?? sumToCollect(order)

/** Whether the carrier has taken money from the buyer. Of a number that was typed in only the order tells. */
export const isPaidToCarrier = (store: Store, order: OrderFacts): boolean =>
  order.parcel?.category === 'delivered' &&
  (waybillOf(store, order)?.collected ?? Number(isCashOnDelivery(order.payment_option_name))) > 0

function sumNow(order: OrderFacts, { chosen }: Collected): number {
  if (!chosen) return sumToCollect(order)
  const owed = owedOnDelivery(order)
  return owed === chosen.owed ? chosen.sum : Math.min(chosen.sum, owed)
}

/** Until the parcel leaves, it collects what follows from the order as it is now, whatever came first. */
export function keepCollected(store: Store, order: OrderFacts) {
  if (order.parcel?.category !== 'created') return
  const keep = <Made extends Collected & { id: string }>(waybills: Collection<Made>) => {
    const made = waybills.get(order.ttn)
    if (!made) return
    const collected = sumNow(order, made)
    if (collected !== made.collected) waybills.put({ ...made, collected })
  }
  keep(store.npWaybill)
  keep(store.carrierWaybill)
}
