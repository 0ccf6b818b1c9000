import { DAY } from './durations'
import { localDay } from './time'

export const MONTHS_SHORT = 'січ лют бер кві тра чер лип сер вер жов лис гру'.split(' ')
export const MONTHS_SHORT_CAP = 'Січ Лют Бер Кві Тра Чер Лип Сер Вер Жов Лис Гру'.split(' ')
export const MONTHS_GENITIVE =
  'січня лютого березня квітня травня червня липня серпня вересня жовтня листопада грудня'.split(' ')
export const WEEKDAYS_SUN_FIRST = 'Нд Пн Вт Ср Чт Пт Сб'.split(' ')

/** The "YYYY-MM-DD" that a day or a time begins with. */
export const dateOnly = (value: string): string => value.slice(0, 10)

/** A day at noon, local time: no time zone and no change of the clock moves it to another day. */
export const parseDateNoon = (day: string): Date => new Date(`${dateOnly(day)}T12:00:00`)

export function shiftDay(day: string, days: number): string {
  const date = parseDateNoon(day)
  date.setDate(date.getDate() + days)
  return localDay(date)
}

/** How many days later `day` is; below 0, earlier. */
export const daysFrom = (from: string, day: string): number =>
  Math.round((parseDateNoon(day).getTime() - parseDateNoon(from).getTime()) / DAY)

/** "3 бер" */
export function formatDayMonShort(day: string): string {
  const date = parseDateNoon(day)
  return `${date.getDate()} ${MONTHS_SHORT[date.getMonth()]}`
}

/** "3 березня" */
export function formatDayMonth(day: string): string {
  const date = parseDateNoon(day)
  return `${date.getDate()} ${MONTHS_GENITIVE[date.getMonth()]}`
}

/** "Пн, 3 березня" */
export const formatWeekdayDayMonth = (day: string): string =>
  `${WEEKDAYS_SUN_FIRST[parseDateNoon(day).getDay()]}, ${formatDayMonth(day)}`

/** "бер 25" */
export const formatMonthYearShort = (day: string): string =>
  `${MONTHS_SHORT[parseDateNoon(day).getMonth()]} ${day.slice(2, 4)}`

/** "3–9 березня", "28 лютого – 6 березня"; with both years where they differ. */
export function formatDateRange(from: string | null | undefined, to: string | null | undefined): string {
  if (!from || !to) return ''
  const [first, last] = [parseDateNoon(from), parseDateNoon(to)]
  if (first.getFullYear() !== last.getFullYear())
    return `${formatDayMonth(from)} ${first.getFullYear()} – ${formatDayMonth(to)} ${last.getFullYear()}`
  if (first.getMonth() !== last.getMonth()) return `${formatDayMonth(from)} – ${formatDayMonth(to)}`
  return first.getDate() === last.getDate() ? formatDayMonth(to) : `${first.getDate()}–${formatDayMonth(to)}`
}
