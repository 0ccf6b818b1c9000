import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { dueOf } from '@/waybills/cashOnDelivery'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { refuse } from '../core/refusal'
import type { OrderFacts } from '../orders/orderFacts'
import { collectedFor } from '../waybills/collectedSum'

/** What the buyer may still pay to the seller. What a parcel on its way collects can't be changed: he would pay it twice. */
export function sumToPay(store: Store, order: OrderFacts): number {
  const due = dueOf(order)
  if (!['in_transit', 'arrived'].includes(order.parcel?.category ?? '')) return due
  const rest = rounded(due - collectedFor(store, order))
  // Carriers collect whole hryvnias.
  return rest < 1 ? 0 : rest
}

/** Nobody is asked for money that they do not owe. The words serve the seller and the buyer. */
export function checkAskable(store: Store, order: OrderFacts, status = 409) {
  if (isCanceledStatus(order.status)) refuse(status, 'Замовлення скасовано: платити за ним не потрібно')
  if (dueOf(order) > 0 && sumToPay(store, order) === 0) refuse(status, 'Посилка вже в дорозі: оплату візьме перевізник')
}
