/*
 * Answers the overview's sales questions for a period: totals beside an earlier range, figures per
 * shop, a daily series, the top products and their ABC classes. Each handler turns the query into
 * a range of days, has shownLines fetch the sold lines in it, and adds them up through the shared
 * sums. Closed figures are mostly stripped by withoutHidden at the very end. An order of rows or a
 * class can betray a figure too, so those cases are handled before that step.
 */
import { hiddenFieldsOf } from '@/core/access'
import { categoryLabel } from '@/finance/expense'
import type { AbcRow, TopProductRow } from '@/finance/feeds'
import type { DailySalesRow, KpiByShopRecord, KpiFigures, KpiRecord } from '@/finance/kpi'
import { addDays } from '../core/days'
import { field } from '../core/fields'
import { rounded, sumOf } from '../core/money'
import { route } from '../core/route'
import { byCategory, expenseShares } from './expenseFacts'
import { withoutHidden } from './hiddenFigures'
import {
  askedPeriod,
  comparedRange,
  countedRange,
  type DayRange,
  daysOf,
  isShown,
  PERIOD_QUERY,
  periodRange,
  type ReportCall,
  shownLines,
} from './reportScope'
import { salesFigures } from './salesFigures'
import type { SoldLine } from './soldLines'
import { groupBy, isProfitKnown, productSales, sumLines } from './sums'

/**
 * Sales come from the lines and expenses from the shares of the same range and marketplace, so
 * both sides of net_profit cover the same ground. Profit of 500 with expenses of 120 leaves 380;
 * an unknown profit leaves null, never a bare minus of expenses.
 */
function periodFigures(call: ReportCall, range: DayRange, marketplace: string): KpiFigures {
  const sales = salesFigures(call, shownLines(call, range, marketplace))
  const shares = expenseShares(call, range).filter(isShown(call, marketplace))
  const total = sumOf(shares, ({ amount }) => amount)
  const by_category = byCategory(shares).map(([key, amount]) => ({ key, label: categoryLabel(key), amount }))
  const net_profit = sales.profit === null ? null : rounded(sales.profit - total)
  return { ...sales, net_profit, expenses: { total, by_category } }
}

/**
 * Rows come from the marketplaces that sold in the current range; one that sold in the earlier
 * range alone gets no row. A marketplace new to this range has a previous revenue of 0, while a
 * missing earlier range leaves prev undefined.
 */
function marketplaceFigures(call: ReportCall, range: DayRange, rangeBefore: DayRange | undefined, chosen: string) {
  const linesIn = (days: DayRange) => groupBy(shownLines(call, days, chosen), (line) => line.marketplace)
  const before = rangeBefore && linesIn(rangeBefore)
  // Sorting by a hidden revenue would reveal which marketplace earns more, even with the numbers
  // removed.
  const rank = hiddenFieldsOf(call.user).has('revenue') ? 'orders_count' : 'revenue'
  return [...linesIn(range)]
    .map(([marketplace, lines]) => ({
      marketplace,
      ...salesFigures(call, lines),
      prev: before && { revenue: sumOf(before.get(marketplace) ?? [], ({ revenue }) => revenue) },
    }))
    .sort((one, other) => other[rank] - one[rank])
}

/**
 * Pieces are added up per article before the comparison, so an article spread over several lines
 * competes as one. Sums of zero or less drop out, and a day with nothing left gives undefined.
 */
function bestSeller(lines: readonly SoldLine[]): DailySalesRow['top'] {
  const goods = [...groupBy(lines, ({ article }) => article).values()]
  return goods
    .map((own) => ({ name: own[0].name, qty: sumOf(own, ({ quantity }) => quantity) }))
    .filter(({ qty }) => qty > 0)
    .sort((one, other) => other.qty - one.qty)[0]
}

const right = 'overview'
/**
 * With econ off, a day carries its orders and revenue alone.
 */
const DAILY_QUERY = { ...PERIOD_QUERY, econ: field.flag().default(true) }
const TOP_QUERY = {
  ...PERIOD_QUERY,
  metric: field.oneOf(['revenue', 'profit', 'quantity']).default('revenue'),
  limit: field.whole(1, 100).default(8),
}

export default [
  route('GET /api/kpi', { right, query: PERIOD_QUERY }, (call) => {
    const { period, marketplace } = call.query
    const asked = askedPeriod(call, period)
    // Sums and the earlier range follow the counted range, while the dates in the answer follow
    // the asked one. The two may differ, as the counted range can begin later.
    const range = countedRange(call, asked)
    const before = comparedRange(call, range, marketplace)
    // The end is written as the midnight after the last day: a period ending on 2024-05-31 gives
    // 2024-06-01T00:00:00.
    return withoutHidden<KpiRecord>(call.user, {
      ...periodFigures(call, range, marketplace),
      period_from: `${asked.from}T00:00:00`,
      period_to: `${addDays(asked.to, 1)}T00:00:00`,
      prev: before && period !== 'all' ? periodFigures(call, before, marketplace) : undefined,
      by_marketplace: marketplaceFigures(call, range, before, marketplace),
    })
  }),

  route('GET /api/kpi/by-shop', { right, query: PERIOD_QUERY }, (call) => {
    const { period, marketplace } = call.query
    const lines = groupBy(shownLines(call, periodRange(call, period), marketplace), ({ shop_id }) => shop_id)
    // A closed shop stays listed while it has sales in the period, so that its revenue doesn't
    // disappear. Only an explicit false closes a shop, and an open one without sales gets figures
    // over an empty list.
    const shops = call.store.shop
      .all()
      .filter(({ id, is_active }) => call.isShopShown(id) && (is_active !== false || lines.has(id)))
      .map(({ id, name }) => ({ shop_id: id, shop_name: name, ...salesFigures(call, lines.get(id) ?? []) }))
    return withoutHidden<KpiByShopRecord>(call.user, { shops })
  }),

  route('GET /api/sales/daily', { right, query: DAILY_QUERY }, (call) => {
    const { period, marketplace, econ } = call.query
    const range = periodRange(call, period)
    const lines = shownLines(call, range, marketplace)
    // Judged once over the whole period; the days then add their own condition.
    const hasProfit = isProfitKnown(call.store, sumLines(lines))
    const byDay = groupBy(lines, ({ day }) => day)
    // Goes over the calendar and not over the sales, so a day without sales still has a row. A day
    // with orders, no costs and zero profit shows null, while one without orders shows its 0 if
    // the period's profit is known.
    const rows = daysOf(range).map((day): DailySalesRow => {
      const own = byDay.get(day) ?? []
      const { orders, revenue, profit, deductions, has_costs, revenue_without_cogs } = sumLines(own)
      if (!econ) return { day, orders, revenue }
      const net_payout = rounded(revenue - deductions)
      // What a refusal has cost counts on any day, so that the days add up to their period.
      const isKnown = hasProfit && (has_costs || orders === 0 || profit !== 0)
      return {
        day,
        orders,
        revenue,
        profit: isKnown ? profit : null,
        revenue_without_cogs,
        net_payout,
        top: bestSeller(own),
      }
    })
    return withoutHidden(call.user, rows)
  }),

  route('GET /api/products/top', { right, query: TOP_QUERY }, (call) => {
    const { period, marketplace, metric: asked, limit } = call.query
    // The order of the hits would tell a hidden figure too; so would the order of those with equal pieces.
    const metric = hiddenFieldsOf(call.user).has(asked) ? 'quantity' : asked
    // Goods without costs leave the profit ranking before the cut, so they take none of the
    // `limit` places. Name and then marketplace settle ties, which keeps the order steady between
    // calls.
    const hits = productSales(shownLines(call, periodRange(call, period), marketplace))
      .filter(({ has_costs }) => has_costs || metric !== 'profit')
      .sort(
        (one, other) =>
          other[metric] - one[metric] ||
          one.name.localeCompare(other.name) ||
          one.marketplace.localeCompare(other.marketplace),
      )
      .slice(0, limit)
      .map(
        ({ product_id, marketplace, name, quantity, revenue, profit, has_costs }): TopProductRow => ({
          product_id,
          marketplace,
          name,
          quantity,
          revenue,
          profit: has_costs ? profit : null,
        }),
      )
    return withoutHidden(call.user, hits)
  }),

  route('GET /api/analysis/abc', { right, query: PERIOD_QUERY }, (call): AbcRow[] => {
    const { period, marketplace } = call.query
    // withoutHidden removes fields by name, and neither `class` nor `share_pct` is among its
    // names, so the whole answer has to be withheld here.
    if (hiddenFieldsOf(call.user).has('revenue')) return []
    const lines = shownLines(call, periodRange(call, period), marketplace)
    // Keyed by article, so that sales of one article on several marketplaces are classed together.
    const products = productSales(lines, ({ article }) => article)
    return products.map(({ abc, share_pct }) => ({ class: abc, share_pct: rounded(share_pct) }))
  }),
]
