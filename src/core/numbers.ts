const formats = new Map<string, Intl.NumberFormat>()

/** Making a number format costs more than using it a thousand times. */
export function numberFormat(most: number, least = 0): Intl.NumberFormat {
  const key = `${least}-${most}`
  let format = formats.get(key)
  if (!format) {
    format = new Intl.NumberFormat('uk-UA', {
      minimumFractionDigits: least,
      maximumFractionDigits: most,
      // No "-0" for what only rounds to nothing.
      signDisplay: 'negative',
    })
    formats.set(key, format)
  }
  return format
}

/** Digits after the comma that the account wants in sums. */
export const sumDecimals = () => (typeof window !== 'undefined' && window.__kxUiPrefs?.kopecks ? 2 : 0)

export function formatNumber(value: unknown, decimals = sumDecimals()): string {
  if (value === null || value === undefined || value === '') return '—'
  const number = Number(value)
  if (Number.isNaN(number)) return '—'
  const whole = decimals === 0 ? Math.sign(number) * Math.round(Math.abs(number)) : number
  return Number.isSafeInteger(whole) ? groupDigits(whole) : numberFormat(decimals).format(number)
}

/** The price or cost of one piece: only what so many of them make is a sum, rounded to the kopeck. */
export const roundedRate = (price: number): number => Math.round(price * 10_000 + 1e-6) / 10_000

const exactTo = (digits: number) => (value: unknown) =>
  Math.round(Number(value) * 10 ** digits) % 10 ** digits
    ? numberFormat(digits, 2).format(Number(value))
    : formatNumber(value, 0)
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

/** Most sums are whole, and the first format that the browser makes holds up the first page. */
const groupDigits = (whole: number) => String(whole).replace(/\B(?=(\d{3})+$)/g, '\u00a0')
