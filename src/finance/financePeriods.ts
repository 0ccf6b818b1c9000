/*
 * Names the periods that finance screens offer and turns a key into its first and last day.
 */
import { kyivToday, localDay } from '@/core/time'

/** Days in Kyiv, both included. */
export type DateRange = readonly [from: string, to: string]

export const FINANCE_PERIODS = [
  { key: 'today', label: 'Сьогодні', short: 'Сьогодні' },
  { key: 'month', label: 'Цей місяць', short: 'Місяць' },
  { key: 'prev', label: 'Минулий', short: 'Минулий' },
  { key: 'quarter', label: '3 місяці', short: '3 міс' },
  { key: 'year', label: 'Цей рік', short: 'Рік' },
  { key: 'custom', label: 'Свій', short: 'Свій' },
] as const

/** Any other key gives this month. */
export function financePeriodRange(key: string, today = kyivToday()): DateRange {
  const [year, month] = [Number(today.slice(0, 4)), Number(today.slice(5, 7))]
  // `Date` carries over what is out of range. In January, one month ago is month −1, thus December
  // of the year before; day 0 is the last day of the month before, so «prev» on 2026-03-31 ends on
  // 2026-02-28.
  const dayOf = (monthsAgo: number, day: number) => localDay(new Date(year, month - 1 - monthsAgo, day))
  switch (key) {
    case 'today':
      return [today, today]
    case 'prev':
      return [dayOf(1, 1), dayOf(0, 0)]
    case 'quarter':
      return [dayOf(2, 1), today]
    case 'year':
      return [`${year}-01-01`, today]
    default:
      return [dayOf(0, 1), today]
  }
}
