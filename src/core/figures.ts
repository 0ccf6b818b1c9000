import { decimalComma } from './format'
import { writeNumber } from './numbers'

/** With exactly so many digits after the comma: "12,5". */
export const formatFixed = (value: number, digits = 1): string => writeNumber(value, digits, digits)

/** "7,5", but "12". */
export const formatAdaptiveDecimal = (value: number): string => formatFixed(value, Math.abs(value) < 10 ? 1 : 0)

/** "12,5%", or a dash for what is not known. */
export const formatPercent = (value: number | null | undefined): string =>
  typeof value === 'number' ? `${formatFixed(value)}%` : '—'

/** What a figure has changed by: "+5", "-3,5", "0". */
export const signed = (change: number): string => `${change > 0 ? '+' : ''}${decimalComma(change)}`

/** For the axis of a chart: "999", "9,9 тис", "12 тис", "2,5 млн". */
export function formatCompact(value: number | null | undefined): string {
  if (typeof value !== 'number' || !Number.isFinite(value)) return '—'
  const upTo = (digits: number, figure: number) => formatFixed(figure, digits).replace(/,0$/, '')
  const size = Math.abs(value)
  if (size >= 1e6) return `${upTo(1, value / 1e6)} млн`
  if (size >= 1e3) return `${upTo(size < 1e4 ? 1 : 0, value / 1e3)} тис`
  return upTo(0, value)
}

/** By how many percent a figure has changed; null where there is nothing to compare it with. */
export function changePct(current: number | null | undefined, old: number | null | undefined): number | null {
  if (typeof current !== 'number' || !old) return null
  const change = ((current - old) / Math.abs(old)) * 100
  return Number.isFinite(change) ? change : null
}
