// A period is a preset's key, or "r:2025-01-05:2025-01-20".
import { shortRange } from '@/core/time'
import type { Options } from './vocab'

export const PERIOD_PRESETS: Options = [
  ['7d', '7д'],
  ['30d', '30д'],
  ['90d', '90д'],
  ['365d', '365д'],
  ['all', 'Весь час'],
]

/**
 * Gives the two days: "r:2025-01-05:2025-01-20" yields ["2025-01-05", "2025-01-20"], a preset
 * null.
 */
export const rangeOf = (period: string): string[] | null =>
  period.startsWith('r:') ? period.split(':').slice(1) : null
/**
 * Days written year first sort as text in calendar order, so it doesn't matter which was picked
 * first.
 */
export const periodBetween = (one: string, other: string) => ['r', ...[one, other].sort()].join(':')

export function periodQuery(period: string): string {
  if (period === 'all' || rangeOf(period)) return `&period=${encodeURIComponent(period)}`
  // "30d" becomes "&days=30"; a key of no known form adds nothing.
  return /^\d+d$/.test(period) ? `&days=${period.slice(0, -1)}` : ''
}

export function periodText(period: string) {
  const days = rangeOf(period)
  return days ? shortRange(days).join('–') : PERIOD_PRESETS.find(([key]) => key === period)?.[1]
}
