/*
 * Words the time of a run for display, next or past, relative to the local calendar day; text that
 * yields no time gets a fallback instead of a date.
 */
import { clockOf, localDay, parseServerDate } from '@/core/time'

/**
 * Counts calendar days, not elapsed hours: from 23:50 to 00:10 the next night is 1.
 */
const daysAhead = (time: Date, now: Date) =>
  Math.round((Date.parse(localDay(time)) - Date.parse(localDay(now))) / 864e5)

export function formatNextRun(text: string | null | undefined, now = new Date()): string {
  const time = parseServerDate(text)
  if (!time) return 'незабаром'
  const days = daysAhead(time, now)
  const date = time.toLocaleDateString('uk-UA', { day: '2-digit', month: '2-digit' })
  // A time already past also reads as today, since zero and negative days share a branch.
  return `${days <= 0 ? 'сьогодні' : days === 1 ? 'завтра' : date} о ${clockOf(time)}`
}

export function formatRunTime(text: string | null | undefined, now = new Date()): string {
  const time = parseServerDate(text)
  if (!time) return ''
  // Yesterday is -1, so adding 1 gives index 0; two days back or ahead falls outside the array,
  // and the date is used.
  const near = ['вчора', 'сьогодні', 'завтра'][daysAhead(time, now) + 1]
  return `${near ?? time.toLocaleDateString('uk-UA', { day: 'numeric', month: 'short' })} ${clockOf(time)}`
}
