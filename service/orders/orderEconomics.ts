import { isOwnSale } from '@/core/vocab/channels'
import { isSentBack } from '@/core/vocab/delivery'
import { orderPhase, orderStage } from '@/core/vocab/orderPhases'
import { DEDUCTIONS } from '@/finance/kpi'
import type { OrderEconomicsRecord } from '@/orders/order'
import type { Store } from '../core/facts'
import { rounded, sumIfKnown } from '../core/money'
import { shippingShop, shopOf } from '../shops/shopFacts'
import { unitCostOf } from '../stock/pieceCosts'
import { type Deduction, deductionsOf, type FeeSettings, waysOf } from './fees'
import type { OrderFacts } from './orderFacts'

/** The seller wants profit to be the price less the cost of goods, and nothing else. */
const isProfitSimple = (store: Store): boolean => store.profitMode.get('current')?.simple ?? false

export const isRefused = ({ parcel }: OrderFacts): boolean => isSentBack(parcel?.category)

/** The carrier pays the ФОП who ships, and the marketplace the one who sells there. */
function tariffsOf(store: Store, order: OrderFacts): FeeSettings | undefined {
  const shipping = shippingShop(store, order)
  const seller = order.fulfill_shop_id ? shopOf(store, order.shop_id) : undefined
  return shipping && seller ? { ...shipping, prom_payout: seller.prom_payout } : shipping
}

/** All that comes off an order's price before the cost of its goods, the commission first. Every profit rests on this. */
export function chargesOf(store: Store, order: OrderFacts): Deduction[] {
  if (isProfitSimple(store)) return []
  if (!isSale(order)) return waysOf(order)
  const commission: Deduction = {
    kind: 'commission',
    label: DEDUCTIONS.commission,
    amount: order.commission ?? 0,
    source: order.commission === null ? 'unknown' : order.commission_source,
    is_estimate: order.commission_source === 'estimate',
    note: '',
  }
  return [commission, ...deductionsOf(order, tariffsOf(store, order))]
}

/** Null while the cost of one line is unknown; `first`: what the first one costs where the stock doesn't know. */
export const goodsCost = (store: Store, order: OrderFacts, first: number | null = null): number | null =>
  sumIfKnown(order.lines, (line) => {
    const cost = unitCostOf(store, order, line) ?? (line === order.lines[0] ? first : null)
    return cost === null ? null : rounded(cost * line.quantity)
  })

/** What a sale brings. Where the cost of one line is unknown, so is the profit. */
export function economicsOf(store: Store, order: OrderFacts): OrderEconomicsRecord {
  const revenue = order.amount_total
  const charges = chargesOf(store, order)
  const kept = charges.reduce((sum, { amount }) => sum + amount, 0)
  const deductions = charges.filter(({ kind }) => kind !== 'commission')
  if (!isSale(order))
    return {
      revenue,
      commission: 0,
      commission_source: order.commission_source,
      deductions,
      cogs: 0,
      profit: 0 - kept,
      margin_pct: null,
      outcome: isRefusal(order) || isRefused(order) ? 'refused' : 'canceled',
    }
  const cogs = goodsCost(store, order)
  const profit = cogs === null ? null : rounded(revenue - kept - cogs)
  return {
    revenue,
    commission: order.commission,
    commission_source: order.commission_source,
    deductions,
    cogs,
    profit,
    margin_pct: profit === null || revenue <= 0 ? null : Math.round((profit / revenue) * 1000) / 10,
    outcome: null,
  }
}

/** Leaves out what this person may not see; what would give it away goes too. */
export function shownEconomics(
  store: Store,
  order: OrderFacts,
  hidden: ReadonlySet<string>,
): OrderEconomicsRecord | null {
  const isProfitHidden = hidden.has('profit')
  const isCommissionHidden = hidden.has('commission')
  if (isProfitHidden && isCommissionHidden) return null
  const { commission, cogs, profit, margin_pct, ...open } = economicsOf(store, order)
  return {
    ...open,
    deductions: isProfitHidden || isCommissionHidden ? [] : open.deductions,
    // Where profit ignores it, a commission among the card's rows would look as if it had been taken off. One that no
    // marketplace tells is 0 there: the card writes "невідома", else nothing would say what the profit lacks.
    ...(isCommissionHidden || isProfitSimple(store) ? {} : { commission: commission ?? (isProfitHidden ? null : 0) }),
    ...(isProfitHidden || hidden.has('cogs') ? {} : { cogs }),
    ...(isProfitHidden ? {} : { profit, margin_pct }),
  }
}

/** Counts in revenue and profit: neither cancelled, nor refused, nor sent back by the buyer. */
export const isSale = (order: OrderFacts): boolean =>
  orderPhase(order) !== 'canceled' && !isRefused(order) && order.customer_return?.state !== 'received'

/** What every «Виручка» counts: the sales that somebody has accepted, or been paid for without a marketplace. */
export const isTurnover = (order: OrderFacts): boolean =>
  isSale(order) && (orderStage(order) !== 'new' || (order.payment_status === 'paid' && isOwnSale(order.marketplace)))

/** Nothing is sold, and its parcels have cost their ways. */
export const isRefusal = (order: OrderFacts): boolean => !isSale(order) && waysOf(order).length > 0
