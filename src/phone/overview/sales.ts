/*
 * Works out shares of revenue and sums daily sales by day, week or month, each group going by its
 * first day.
 */
import { formatAdaptiveDecimal } from '@/core/figures'
import type { DailySalesRow } from '@/finance/kpi'
import { localIsoDate } from '../format'
import type { SalesBucket } from '../vocab'

/**
 * Revenue must not be 0; 25 of 200 gives 12.5.
 */
export function shareOf(amount: number, revenue: number): string {
  return `${formatAdaptiveDecimal((amount / revenue) * 100)}%`
}

function firstDayOf(day: string, grouping: SalesBucket): string {
  if (grouping === 'day') return day
  if (grouping === 'month') return `${day.slice(0, 7)}-01`
  // Noon keeps the local date clear of clock changes around midnight.
  const date = new Date(`${day}T12:00:00`)
  // Goes back to Monday: getDay gives 0 for Sunday, which goes back 6 days, Monday 0 and Wednesday
  // 2.
  date.setDate(date.getDate() - ((date.getDay() + 6) % 7))
  return localIsoDate(date)
}

export function aggregateDaily(rows: readonly DailySalesRow[], grouping: SalesBucket) {
  const byDate = new Map<string, { date: string; revenue: number; orders: number }>()
  for (const row of rows) {
    const date = firstDayOf(row.day, grouping)
    const { revenue = 0, orders = 0 } = byDate.get(date) ?? {}
    byDate.set(date, { date, revenue: revenue + (row.revenue ?? 0), orders: orders + (row.orders ?? 0) })
  }
  const points = [...byDate.values()]
  // Days keep the order of the rows; for the rest, ISO dates sort rightly as text.
  return grouping === 'day' ? points : points.sort((one, other) => one.date.localeCompare(other.date))
}
