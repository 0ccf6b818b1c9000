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
/** Most sums are whole, and the first format that the browser makes holds up the first page. */
const groupDigits = (whole: number) => String(whole).replace(/\B(?=(\d{3})+$)/g, '\u00a0')
