import { parseDateNoon, shiftDay } from '@/core/dayTexts'
import { localDay } from '@/core/time'
import type { DailySalesRow } from '../kpi'

/** The sales of a day, or of several days together. */
export interface SalesPoint {
  day: string
  last: string
  revenue: number
  orders: number
  profit: number | null
  /** The revenue that the profit rests on: that of goods with a cost. */
  revenueWithCost: number
  top?: DailySalesRow['top']
  /** The same day a month earlier. */
  before?: Pick<SalesPoint, 'day' | 'revenue' | 'orders'>
}

export interface OverviewSeries {
  points: SalesPoint[]
  hasProfit: boolean
  hasComparison: boolean
}

const MOST_DAYS = 93
const MOST_DAYS_IN_WEEKS = 400

/** The same day of the month before, or that month's last. */
export function sameDayPrevMonth(day: string): string {
  const date = parseDateNoon(day)
  const wanted = date.getDate()
  date.setDate(0)
  date.setDate(Math.min(wanted, date.getDate()))
  return localDay(date)
}

/** The period that these days are compared with. Long periods have none, nor have those of which reports count a part. */
export function comparisonPeriod(rows: readonly DailySalesRow[] = [], countedSince?: string | null): string | null {
  const [first, last] = [rows[0], rows.at(-1)]
  if (!first || !last || rows.length > MOST_DAYS) return null
  const from = sameDayPrevMonth(first.day)
  return from >= (countedSince ?? '') ? `r:${from}:${sameDayPrevMonth(last.day)}` : null
}

export function seriesOf(
  rows: readonly DailySalesRow[],
  rowsBefore: readonly DailySalesRow[] | undefined,
  isProfitHidden: boolean,
): OverviewSeries {
  const byDay = new Map(rowsBefore?.map((row) => [row.day, row]))
  function monthBefore(today: string) {
    const day = sameDayPrevMonth(today)
    return { day, revenue: byDay.get(day)?.revenue ?? 0, orders: byDay.get(day)?.orders ?? 0 }
  }
  const points = rows.map(({ day, revenue = 0, orders, profit, revenue_without_cogs = 0, top }) => ({
    day,
    last: day,
    revenue,
    orders: orders ?? 0,
    profit: isProfitHidden ? null : (profit ?? null),
    revenueWithCost: revenue - revenue_without_cogs,
    top,
    before: rowsBefore && monthBefore(day),
  }))
  return { points, hasProfit: points.some(({ profit }) => profit !== null), hasComparison: rowsBefore !== undefined }
}

/** What was sold on the same days a month earlier. The last day of a shorter month stands for several, and counts once. */
export function soldMonthBefore(days: readonly SalesPoint[], field: 'revenue' | 'orders'): number {
  const byDay = new Map(days.map(({ before }) => [before?.day, before?.[field] ?? 0]))
  return [...byDay.values()].reduce((all, sold) => all + sold, 0)
}

export type PointUnit = 'day' | 'week' | 'month'
export function unitFor(dayCount: number): PointUnit {
  if (dayCount > MOST_DAYS_IN_WEEKS) return 'month'
  return dayCount > MOST_DAYS ? 'week' : 'day'
}

const mondayOf = (day: string) => shiftDay(day, -((parseDateNoon(day).getDay() + 6) % 7))

/** Days summed by calendar weeks or months; each begins and ends with the days that it really has. */
export function bucketDays(days: readonly SalesPoint[], unit: 'week' | 'month'): SalesPoint[] {
  const buckets = new Map<string, SalesPoint>()
  for (const { day, revenue, orders, profit, revenueWithCost } of days) {
    const key = unit === 'month' ? day.slice(0, 7) : mondayOf(day)
    const bucket = buckets.get(key) ?? { day, last: day, revenue: 0, orders: 0, profit: null, revenueWithCost: 0 }
    bucket.last = day
    bucket.revenue += revenue
    bucket.orders += orders
    bucket.revenueWithCost += revenueWithCost
    if (profit !== null) bucket.profit = (bucket.profit ?? 0) + profit
    buckets.set(key, bucket)
  }
  return [...buckets.values()]
}

export const averageCheck = ({ revenue, orders }: Pick<SalesPoint, 'revenue' | 'orders'>): number | null =>
  orders > 0 ? revenue / orders : null
export const marginOf = ({ revenueWithCost, profit }: SalesPoint): number | null =>
  revenueWithCost > 0 && profit !== null ? (profit / revenueWithCost) * 100 : null

/** Beside the revenue such a profit is a flat line: it needs a chart of its own. */
export function isMarginThin(days: readonly SalesPoint[]): boolean {
  const margins = days
    .map(marginOf)
    .filter((margin) => margin !== null)
    .sort((one, other) => one - other)
  const median = margins[Math.floor(margins.length / 2)]
  return median !== undefined && median < 12
}
