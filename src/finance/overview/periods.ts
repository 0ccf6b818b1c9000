import { dateOnly, formatDateRange, parseDateNoon, shiftDay } from '@/core/dayTexts'
import { DAY } from '@/core/durations'
import { periodLabel } from '@/core/format'
import { dayAndMonth } from '@/core/time'
import type { KpiRecord } from '../kpi'

type Bounds = Partial<Pick<KpiRecord, 'period_from' | 'period_to'>>
type Days = readonly [first: string, last: string]

/** The last day of a period whose end is not included. */
export function exclusiveEndToInclusive(end: string): string {
  const time = end.slice(11, 19)
  return time && time !== '00:00:00' ? dateOnly(end) : shiftDay(end, -1)
}

const reportDays = ({ period_from, period_to }: Bounds = {}): Days | undefined =>
  period_from && period_to ? [dateOnly(period_from), exclusiveEndToInclusive(period_to)] : undefined

/** As many days again before a report's own. Counted in calendar days: one with a change of the clock is not 24 hours. */
export function previousPeriod(report: Bounds | undefined): Days | undefined {
  const [first, last] = reportDays(report) ?? []
  if (!first || !last) return undefined
  const length = Math.round((parseDateNoon(last).getTime() - parseDateNoon(first).getTime()) / DAY) + 1
  return [shiftDay(first, -length), shiftDay(first, -1)]
}

export function periodWords(period: string, report: Bounds | undefined): string {
  const days = period === 'all' ? undefined : reportDays(report)
  return days ? formatDateRange(...days) : periodLabel(period)
}

export function previousWords(period: string, report: Bounds | undefined): string | undefined {
  const days = period === 'all' ? undefined : previousPeriod(report)
  return days && formatDateRange(...days)
}

/** What the header adds when the owner has reports begin at a day. */
export const sinceWords = (since: unknown): string =>
  typeof since === 'string' && since ? ` · рахується з ${dayAndMonth(parseDateNoon(since))}` : ''
