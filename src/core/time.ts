import { DAY } from './durations'

/** A server time without a zone is UTC. */
export function parseServerDate(text: string | null | undefined): Date | null {
  if (!text) return null
  const hasZone = /(z|[+-]\d{2}:?\d{2})$/i.test(text)
  const date = new Date(hasZone ? text : `${text}Z`)
  return Number.isNaN(date.getTime()) ? null : date
}

const pad = (n: number) => String(n).padStart(2, '0')

// By hand: the browser's own formats take longer to make than the first page takes to draw.
const MONTHS = 'січ. лют. бер. квіт. трав. черв. лип. серп. вер. жовт. лист. груд.'.split(' ')
const monthOf = (date: Date) => MONTHS[date.getMonth()]
export const clockOf = (date: Date) => `${pad(date.getHours())}:${pad(date.getMinutes())}`

const TEN_MONTHS = 300 * DAY
/** `near`, or "05.03.25" for a day so far away that without its year the nearest 5 March would be meant. */
function unlessFar(date: Date, near: string): string {
  const isFar = Math.abs(date.getTime() - Date.now()) > TEN_MONTHS
  return isFar ? isoToDmy(localDay(date)).replace(/..(..)$/, '$1') : near
}
/** "05.03" */
export const dayAndMonth = (date: Date) => unlessFar(date, isoToDmy(localDay(date)).slice(0, 5))
/** The same of a day as a period has it: "2025-03-05". */
export const shortDay = (day: string | undefined) => (day ? dayAndMonth(new Date(`${day}T12:00`)) : '')
/** "05.03" and "20.03.25": a year that both days have stands once. */
export function shortRange(days: readonly (string | undefined)[]): string[] {
  const [first = '', last = ''] = days.map((day) => shortDay(day))
  return [first.slice(5) === last.slice(5) ? first.slice(0, 5) : first, last]
}

export function formatDay(text: string | null | undefined): string {
  const date = parseServerDate(text)
  return date ? dayAndMonth(date) : ''
}

/** Today's time, else day and month. */
export function formatShortDateTime(text: string | null | undefined): string {
  const date = parseServerDate(text)
  if (!date) return '—'
  return localDay(date) === localToday() ? clockOf(date) : unlessFar(date, `${pad(date.getDate())} ${monthOf(date)}`)
}

/** Ends a sentence: a short month at its end has brought the full stop already. */
export const withStop = (text: string) => (text.endsWith('.') ? text : `${text}.`)

export function formatUtcDateTime(text: string | null | undefined): string {
  const date = parseServerDate(text)
  return date ? `${unlessFar(date, `${date.getDate()} ${monthOf(date)}`)}, ${clockOf(date)}` : ''
}

/** The user's own calendar day, "YYYY-MM-DD". */
export function localDay(date: Date): string {
  return `${date.getFullYear()}-${pad(date.getMonth() + 1)}-${pad(date.getDate())}`
}
export const localToday = () => localDay(new Date())

/** Made when a day is first asked for: that takes longer than drawing ten orders. */
let kyivFormat: Intl.DateTimeFormat | undefined
/** The calendar day in Kyiv, "YYYY-MM-DD": the service counts in these, for reports, lists, filters and papers. */
export function kyivDay(time: Date | number): string {
  kyivFormat ??= new Intl.DateTimeFormat('en-CA', { timeZone: 'Europe/Kyiv' })
  return kyivFormat.format(time)
}
export const kyivToday = () => kyivDay(Date.now())

export const isoToDmy = (text: string | null | undefined): string =>
  text ? text.slice(0, 10).split('-').reverse().join('.') : ''

/** "05.03, 09:30" */
export function formatDayTime(text: string | null | undefined): string {
  const date = parseServerDate(text)
  return date ? `${dayAndMonth(date)}, ${clockOf(date)}` : ''
}

/** "09:30" today, else "05.03 09:30". */
export function formatMessageTime(text: string | null | undefined): string {
  const date = parseServerDate(text)
  if (!date) return ''
  const day = localDay(date) === localToday() ? '' : `${dayAndMonth(date)} `
  return day + clockOf(date)
}

export const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
