import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { isPriceAgreed, owedOnDelivery, paidBefore } from '@/waybills/cashOnDelivery'
import type { Store } from '../core/facts'
import { rounded, sumOf } from '../core/money'
import type { Collection } from '../core/store'
import type { OrderFacts } from '../orders/orderFacts'
import type { Money, MoneyFacts } from '../orders/orderMoney'

export interface Collected {
  /** What the buyer pays when he takes the parcel. */
  collected: number
  /**
   * The seller's own sum in place of the order's, and what the buyer owed when it was chosen. With what had come before,
   * an own order costs it: that is what seller and buyer have agreed on. `total` is what it cost without that.
   */
  chosen?: { sum: number; owed: number; agreed?: number; total?: number }
}

/** What the order has its parcel collect. */
export const sumToCollect = (order: OrderFacts): number =>
  isCashOnDelivery(order.payment_option_name) ? owedOnDelivery(order) : 0

/** For a new waybill: it collects this sum. */
export function collecting(order: OrderFacts, sum: number): Collected {
  if (sum === sumToCollect(order)) return { collected: sum }
  const agreed = isPriceAgreed(order, sum) && { agreed: rounded(paidBefore(order) + sum), total: order.amount_total }
  return { collected: sum, chosen: { sum, owed: owedOnDelivery(order), ...agreed } }
}

type OfWaybill = Pick<OrderFacts, 'ttn' | 'parcel_of'>
/** Our own waybill of the order's parcel. A number that was typed in has none, nor has what travels in another's. */
export const waybillOf = (store: Store, { ttn, parcel_of }: OfWaybill): Collected | undefined =>
  parcel_of ? undefined : (store.npWaybill.get(ttn) ?? store.carrierWaybill.get(ttn))
/** What a parcel carries: an order that was cancelled after it had left is still in it. */
export const ordersIn = (store: Store, ttn: string): OrderFacts[] =>
  store.order
    .where('ttn', ttn)
    .filter(({ status, parcel }) => parcel?.category !== 'created' || !isCanceledStatus(status))
/** What the carrier collects for a whole parcel. */
export function collectedByParcel(store: Store, { id, collected }: Collected & { id: string }): number {
  const inside = ordersIn(store, id)
  return inside.length > 0 ? sumOf(inside, (order) => collectedFor(store, order)) : collected
}
/** What the buyer pays when he takes the order's parcel. */
export const collectedFor = (store: Store, order: OrderFacts): number =>
  waybillOf(store, order)?.collected ?? sumToCollect(order)

/** The order at the price that it had before the agreement: whoever has paid the whole of it has paid that. */
const withoutAgreement = (order: OrderFacts, { total }: { total?: number }) => ({
  ...order,
  amount_total: total ?? order.amount_total,
})
/** What seller and buyer have agreed on. Once just what the parcel leaves out has come, that was a prepayment, no discount. */
function agreedOn(order: OrderFacts, made: Collected | undefined): number | undefined {
  const chosen = made?.chosen
  return chosen && owedOnDelivery(withoutAgreement(order, chosen)) !== chosen.sum ? chosen.agreed : undefined
}
/** What it cost before: an agreement goes with its parcel. */
export const totalWithout = (store: Store, order: OrderFacts): number =>
  waybillOf(store, order)?.chosen?.total ?? order.amount_total
export const hasAgreement = (store: Store, order: OrderFacts): boolean =>
  agreedOn(order, waybillOf(store, order)) !== undefined
/** What the order costs once its parcel has collected what was agreed on: no less than the buyer has paid since. */
export function agreedTotal(store: Store, order: OrderFacts): number {
  const agreed = agreedOn(order, waybillOf(store, order))
  return agreed ? Math.max(agreed, paidBefore(order)) : totalWithout(store, order)
}

/** What was chosen for a whole parcel stands with its first order. Until it leaves, that can be for any order in it. */
const chooserOf = (store: Store, order: OrderFacts): OrderFacts =>
  (order.parcel?.category === 'created' && store.order.get(order.parcel_of ?? 0)) || order
/** How far the sum that was chosen for the parcel lies below the price. */
export function leftOut(store: Store, asked: OrderFacts): number {
  const order = chooserOf(store, asked)
  const chosen = waybillOf(store, order)?.chosen
  return chosen?.agreed ? Math.max(0, rounded((chosen.total ?? order.amount_total) - chosen.agreed)) : 0
}
/** So much of that had been paid in advance, and nobody had noted it: only the rest is a discount. */
export const countAdvance = (store: Store, order: OrderFacts, sum: number) =>
  changeWaybill(store, chooserOf(store, order), ({ chosen }) =>
    chosen?.agreed ? { chosen: { ...chosen, agreed: rounded(chosen.agreed + sum) } } : {},
  )

function sumNow(order: OrderFacts, made: Collected): number {
  const { chosen } = made
  if (!chosen) return sumToCollect(order)
  const agreed = agreedOn(order, made)
  if (agreed) return Math.max(0, Math.round(rounded(agreed - paidBefore(order))))
  const owed = owedOnDelivery(order)
  return owed === chosen.owed ? chosen.sum : Math.min(chosen.sum, owed)
}

function changeWaybill(store: Store, order: OfWaybill, changeOf: (made: Collected) => Partial<Collected>) {
  if (order.parcel_of) return
  const change = <Made extends Collected & { id: string }>(waybills: Collection<Made>) => {
    const made = waybills.get(order.ttn)
    if (made) waybills.put({ ...made, ...changeOf(made) })
  }
  change(store.npWaybill)
  change(store.carrierWaybill)
}

/** Until the parcel leaves, it collects what follows from the orders in it as they are now, whatever came first. */
export function keepCollected(store: Store, ...changed: OrderFacts[]) {
  const owners = changed.map((one) => (one.parcel_of ? store.order.get(one.parcel_of) : one))
  for (const order of new Set(owners))
    if (order?.parcel?.category === 'created')
      changeWaybill(store, order, (made) => ({ collected: sumNow(order, made) }))
}

/**
 * Another order joins the parcel. What was chosen beyond the owner's own price may be what this one had to pay by then: that
 * is its own from now on, whether it stays or not.
 */
export function leaveShare(store: Store, owner: OrderFacts, joining: OrderFacts) {
  const { payment_option_name, amount_total, money, date_created } = joining
  if (!isCashOnDelivery(payment_option_name)) return
  const madeAt = owner.ttn_created_at ?? ''
  const dueBeside = (came: Money) => Math.max(0, Math.round(amount_total - sumOf(came, ({ sum }) => sum)))
  // A transfer may have been credited long after it came, and what was noted by hand too.
  const cameAt = ({ at, of }: MoneyFacts) => store.bankIncoming.get(String(of))?.at ?? at
  const before = money.filter((one) => cameAt(one) <= madeAt)
  const most = dueBeside(before)
  const least = dueBeside(money.filter((one) => ['typed', 'receipt'].includes(one.by) || before.includes(one)))
  changeWaybill(store, owner, ({ collected, chosen }) => {
    const more = chosen ? chosen.sum - chosen.owed : 0
    if (!chosen || more <= 0) return {}
    // Whoever buys several things at once is given a discount on all of them: that is the owner's. Where the sum lacks more
    // than a discount, or the order came later, it was not meant for this one.
    const isMeant = date_created <= madeAt && least - more < chosen.owed / 2
    const share = isMeant ? Math.min(most, Math.max(least, more)) : Math.min(more, most)
    const left = { ...chosen, sum: chosen.sum - share, agreed: chosen.agreed && rounded(chosen.agreed - share) }
    return { collected: collected - share, chosen: share === more ? undefined : left }
  })
}

/** The buyer pays in another way after all: no sum was agreed on for the parcel. */
export const withoutChosen = (store: Store, order: OfWaybill) =>
  changeWaybill(store, order, () => ({ chosen: undefined }))

/** Nothing had come before the parcel: as far as it collects that too, nobody has agreed on a higher price. */
export function withoutPrepaid(store: Store, order: OrderFacts) {
  changeWaybill(store, order, ({ chosen }) => {
    if (!chosen?.agreed) return {}
    const { sum, owed, agreed, total } = chosen
    const before = rounded(agreed - sum)
    const missing = Math.min(before, Math.max(0, sum - owed))
    return { chosen: { sum, owed: rounded(owed + before), agreed: rounded(agreed - missing), total } }
  })
}
