import { DAY, HOUR, MINUTE } from '@/core/durations'

export { DAY, HOUR, MINUTE }

/** The ISO time so many milliseconds after another. */
export const later = (time: Date | string, ms: number): string => new Date(new Date(time).getTime() + ms).toISOString()
/** The ISO time so many days (also parts of them) before another. */
export const timeBefore = (time: Date, days: number): string => later(time, -days * DAY)

const kyivTime = new Intl.DateTimeFormat('sv-SE', {
  timeZone: 'Europe/Kyiv',
  year: 'numeric',
  month: '2-digit',
  day: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
  second: '2-digit',
})

const dayOfHour = new Map<number, string>()
/** The calendar day in Kyiv, "YYYY-MM-DD": all days of the service are counted there. */
export function kyivDay(time: Date | string | number): string {
  const date = new Date(time)
  // Its clock is whole hours ahead, and a report asks for the days of all orders.
  const hour = Math.floor(date.getTime() / HOUR)
  const day = dayOfHour.get(hour) ?? kyivTime.format(date).slice(0, 10)
  dayOfHour.set(hour, day)
  return day
}

/** How far Kyiv's clock is ahead of UTC. */
const offsetAt = (time: number) => Date.parse(`${kyivTime.format(time).replace(' ', 'T')}Z`) - time

/** When that day begins in Kyiv, as an ISO time. */
export function dayStart(day: string): string {
  const midnight = Date.parse(`${day}T00:00:00Z`)
  // The offset of the evening before: the clock changes at three at night, never at midnight.
  return new Date(midnight - offsetAt(midnight - 4 * HOUR)).toISOString()
}
export const addDays = (day: string, days: number): string =>
  new Date(Date.parse(day) + days * DAY).toISOString().slice(0, 10)

/** "DD.MM.YYYY" in Kyiv. */
export const shownDay = (time: string): string => kyivDay(time).split('-').reverse().join('.')

interface Span {
  from: string
  /** Not included. */
  until: string
}
const ENDLESS: Span = { from: '', until: '￿' }

/** "all", "30d" or "r:<first day>:<last day>"; without one of them the last `days` days, today included. */
export function spanOf(period: string | undefined, days: string | number | undefined, now: Date): Span {
  const [, first, last] = /^r:(\d{4}-\d\d-\d\d):(\d{4}-\d\d-\d\d)$/.exec(period ?? '') ?? []
  if (first && last) return { from: dayStart(first), until: dayStart(addDays(last, 1)) }
  const count = Number.parseInt(String(period ?? days ?? ''), 10)
  if (period === 'all' || !(count > 0) || count >= 9999) return ENDLESS
  return { from: dayStart(addDays(kyivDay(now), 1 - count)), until: ENDLESS.until }
}
export const isWithin = (time: string, { from, until }: Span): boolean => time >= from && time < until

/** "09:30" in Kyiv. */
export const kyivClock = (time: Date | string | number): string => kyivTime.format(new Date(time)).slice(11, 16)

/** That full hour of a day in Kyiv, as an ISO time; also on the days when the clock changes. */
export function kyivHour(day: string, hour: number): string {
  const start = Date.parse(dayStart(day))
  const time = start + hour * HOUR
  return new Date(time + offsetAt(start) - offsetAt(time)).toISOString()
}
