import { rounded } from '../core/money'
import type { ReportCall } from './reportScope'
import type { SoldLine } from './soldLines'
import { isProfitKnown, percentOf, sumLines } from './sums'

/** What every screen, and the assistant, tells of some sales. */
export function salesFigures(call: ReportCall, lines: readonly SoldLine[]) {
  const sums = sumLines(lines)
  const { orders, revenue, breakdown, cogs, revenue_without_cogs, revenue_without_fee, items_without_cogs } = sums
  const isCommissionKnown = lines.some(({ order }) => order.commission !== null)
  return {
    orders_count: orders,
    revenue,
    avg_order_value: orders > 0 ? rounded(revenue / orders) : null,
    profit: isProfitKnown(call.store, sums) ? sums.profit : null,
    margin_pct: sums.margin_pct,
    net_payout: rounded(revenue - sums.deductions),
    commission: breakdown.commission.amount,
    commission_pct: isCommissionKnown ? percentOf(breakdown.commission.amount, revenue) : null,
    cogs,
    revenue_without_cogs,
    revenue_without_fee,
    items_without_cogs,
    breakdown,
  }
}
