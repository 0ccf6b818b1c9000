import { orderPhase } from '@/core/orderPhases'
import { isCanceledStatus } from '@/core/orderStatuses'
import type { OrderDeduction, OrderEconomicsRecord } from '@/orders/order'
import type { Store } from './facts'
import { deductionsOf } from './fees'
import { rounded } from './money'
import { type OrderFacts, unitCostOf } from './orderFacts'
import { shippingShop } from './shopFacts'

/** What a sale brings. Where the cost of one line is unknown, so is the profit. */
export function economicsOf(store: Store, order: OrderFacts): OrderEconomicsRecord {
  const revenue = order.amount_total
  const category = order.parcel?.category
  const isRefused = category === 'refused' || category === 'returned'
  if (isRefused || isCanceledStatus(order.status)) {
    const deductions: OrderDeduction[] = isRefused
      ? [{ label: 'Зворотна доставка', amount: 80, source: 'tariff', is_estimate: true, note: 'Тариф перевізника' }]
      : []
    return {
      revenue,
      commission: 0,
      commission_source: order.commission_source,
      deductions,
      cogs: 0,
      profit: isRefused ? -80 : 0,
      margin_pct: null,
      outcome: isRefused ? 'refused' : 'canceled',
    }
  }
  const deductions = deductionsOf(order, shippingShop(store, order))
  const costs = order.lines.map((line) => {
    const cost = unitCostOf(store, line)
    return cost === null ? null : cost * line.quantity
  })
  const cogs = costs.some((cost) => cost === null) ? null : rounded(costs.reduce<number>((sum, c) => sum + (c ?? 0), 0))
  const kept = deductions.reduce((sum, { amount }) => sum + amount, order.commission ?? 0)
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
export function shownEconomics(full: OrderEconomicsRecord, hidden: ReadonlySet<string>): OrderEconomicsRecord | null {
  const isProfitHidden = hidden.has('profit')
  const isCommissionHidden = hidden.has('commission')
  if (isProfitHidden && isCommissionHidden) return null
  const { commission, cogs, profit, margin_pct, ...open } = full
  return {
    ...open,
    deductions: isProfitHidden || isCommissionHidden ? [] : open.deductions,
    ...(isCommissionHidden ? {} : { commission }),
    ...(isProfitHidden || hidden.has('cogs') ? {} : { cogs }),
    ...(isProfitHidden ? {} : { profit, margin_pct }),
  }
}

/** Counts in revenue and profit: neither cancelled, nor refused, nor sent back by the buyer. */
export const isSale = (order: OrderFacts): boolean =>
  orderPhase(order) !== 'canceled' &&
  order.parcel?.category !== 'refused' &&
  order.parcel?.category !== 'returned' &&
  order.customer_return?.state !== 'received'
