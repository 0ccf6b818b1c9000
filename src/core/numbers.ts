/**
 * "1 200,50", with at least and at most so many digits after the comma. Written out here, since the first
 * `Intl.NumberFormat` that a browser makes holds up the first page.
 */
export function writeNumber(value: number, most: number, least = 0): string {
  if (!Number.isFinite(value)) return '—'
  // By its decimal digits: 1.005 * 100 is less than 100.5. What is written like "1e-7" is nothing here.
  const rounded = Math.round(Number(`${Math.abs(value)}e${most}`)) || 0
  const digits = String(rounded).padStart(most + 1, '0')
  const comma = digits.length - most
  let end = digits.length
  while (end > comma + least && digits[end - 1] === '0') end--
  const whole = digits.slice(0, comma).replace(/\B(?=(\d{3})+$)/g, '\u00a0')
  return `${value < 0 && rounded ? '-' : ''}${whole}${end > comma ? ',' : ''}${digits.slice(comma, end)}`
}

/** Digits after the comma that the account wants in sums. */
export const sumDecimals = () => (typeof window !== 'undefined' && window.__kxUiPrefs?.kopecks ? 2 : 0)

export const formatNumber = (value: unknown, decimals = sumDecimals(), least = 0): string =>
  value === null || value === undefined || value === '' ? '—' : writeNumber(Number(value), decimals, least)

/** The price or cost of one piece: only what so many of them make is a sum, rounded to the kopeck. */
export const roundedRate = (price: number): number => Math.round(price * 10_000 + 1e-6) / 10_000

const exactTo = (digits: number) => (value: unknown) => formatNumber(value, digits, 2).replace(/,00$/, '')
/** A sum to the kopeck: "1 200", but "1 200,50". */
export const formatSum = exactTo(2)
/** The price or cost of one piece, which is no sum yet: "1 200", "18,50", "0,045". */
export const formatRate = exactTo(4)
const isTiny = (value: unknown) => Number(value) > 0 && Number(value) < 0.5
/** As the account prefers it: to the kopeck, or in whole hryvnias, but for a price that these would show as nothing. */
export const formatOwnSum = (value: unknown) =>
  isTiny(value) ? formatRate(value) : sumDecimals() ? formatSum(value) : formatNumber(value, 0)
/** The figure that `formatOwnSum` shows, for what has to add up with it. */
export const asShown = (sum: number) => (sumDecimals() ? sum : Math.round(sum))
