/** A server time without a zone is UTC. */
export function parseServerDate(text: string | null | undefined): Date | null {
  if (!text) return null
  const hasZone = /(z|[+-]\d{2}:?\d{2})$/i.test(text)
  const date = new Date(hasZone ? text : `${text}Z`)
  return Number.isNaN(date.getTime()) ? null : date
}

const clock = new Intl.DateTimeFormat('uk-UA', { hour: '2-digit', minute: '2-digit' })
const dayMonth = new Intl.DateTimeFormat('uk-UA', { day: '2-digit', month: 'short' })
const dayMonthTime = new Intl.DateTimeFormat('uk-UA', {
  day: 'numeric',
  month: 'short',
  hour: '2-digit',
  minute: '2-digit',
})

/** Today's time, else day and month. */
export function formatShortDateTime(text: string | null | undefined): string {
  const date = parseServerDate(text)
  if (!date) return '—'
  return localDay(date) === localToday() ? clock.format(date) : dayMonth.format(date)
}

export function formatUtcDateTime(text: string | null | undefined): string {
  const date = parseServerDate(text)
  return date ? dayMonthTime.format(date) : ''
}

/** The user's own calendar day, "YYYY-MM-DD". */
export function localDay(date: Date): string {
  const pad = (n: number) => String(n).padStart(2, '0')
  return `${date.getFullYear()}-${pad(date.getMonth() + 1)}-${pad(date.getDate())}`
}
export const localToday = () => localDay(new Date())

export const isoToDmy = (text: string | null | undefined): string =>
  text ? text.slice(0, 10).split('-').reverse().join('.') : ''
