import { owedOnDelivery } from '@/waybills/cashOnDelivery'
import { on } from '../core/events'
import type { Store } from '../core/facts'
import type { Collection } from '../core/store'
import type { OrderFacts } from '../orders/orderFacts'

export interface Collected {
  /** What the buyer pays when he takes the parcel. */
  collected: number
  /** What the waybill was made with, once a payment has come or was taken back. */
  collected_first?: number
}

/** What the buyer has paid since is not collected again, as long as the parcel has not left. */
export function collectTheRest(store: Store, order: OrderFacts) {
  if (order.parcel?.category !== 'created') return
  const change = <Made extends Collected & { id: string }>(waybills: Collection<Made>) => {
    const made = waybills.get(order.ttn)
    if (!made) return
    const { collected_first = made.collected } = made
    waybills.put({ ...made, collected_first, collected: Math.min(collected_first, owedOnDelivery(order)) })
  }
  change(store.npWaybill)
  change(store.carrierWaybill)
}
export const collectAfterPayment = [
  on('order.paid', ({ store, order }) => collectTheRest(store, order)),
  on('payment.received', ({ store, order }) => order && collectTheRest(store, order)),
]
