import { asShown, formatNumber, formatOwnSum, formatRate, formatSum, writeNumber } from './numbers'
import { shortRange } from './time'

export { asShown, formatNumber, formatOwnSum, formatRate, formatSum }

interface UahForm {
  unit?: '₴' | 'грн'
  /**
   * By default as the account prefers. Whoever pays a sum or reads it off to another sees it `exact`, which has kopecks
   * where there are any; `cents` has them always. The price or cost of one piece is a `rate`, in a column of `cents` a
   * `rateCents`: up to four digits. `plain` leaves the figure as it came: "1200,5".
   */
  digits?: 'exact' | 'cents' | 'rate' | 'rateCents' | 'plain'
}
const DIGITS = {
  exact: formatSum,
  cents: (sum: unknown) => writeNumber(Number(sum), 2, 2),
  rate: formatRate,
  rateCents: (price: unknown) => writeNumber(Number(price), 4, 2),
  plain: (sum: unknown) => decimalComma(String(sum)),
}

/** "1 200 ₴", "−50,50 ₴", a dash for what isn't known. Their space does not break, and is as wide as the one between the thousands. */
export function formatUah(sum: unknown, { unit = '₴', digits }: UahForm = {}): string {
  if (sum === null || sum === undefined || sum === '') return '—'
  const figure = (digits ? DIGITS[digits] : formatOwnSum)(sum)
  return `${figure.replace('-', '−')}\u00a0${unit}`
}

interface NumberedOrder {
  id?: number | string | null
  order_id?: number | string | null
  local_no?: number | string | null
}
export function orderNoLabel(order: NumberedOrder): string {
  return order.local_no ? `№${order.local_no}` : `#${order.order_id ?? order.id ?? ''}`
}

export function formatAgo(time: string | number | Date | null | undefined): string {
  if (!time) return 'ніколи'
  const seconds = (Date.now() - new Date(time).getTime()) / 1000
  if (Number.isNaN(seconds)) return 'ніколи'
  if (seconds < 60) return 'щойно'
  if (seconds < 3600) return `${Math.floor(seconds / 60)} хв тому`
  if (seconds < 86_400) return `${Math.floor(seconds / 3600)} год тому`
  return `${Math.floor(seconds / 86_400)} дн тому`
}

const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }
export const escapeHtml = (value: unknown): string => String(value ?? '').replace(/[&<>"']/g, (c) => ENTITIES[c] ?? c)

/** The word that agrees with an exact count: 1.5 takes the last form. */
export function pluralForm(count: number, one: string, few: string, many: string): string {
  const tens = count % 100
  const ones = count % 10
  if (ones === 1 && tens !== 11) return one
  if ([2, 3, 4].includes(ones) && ![12, 13, 14].includes(tens)) return few
  return many
}
/** The same for figures that are shown rounded. */
export const pluralUk = (count: number, one: string, few: string, many: string): string =>
  pluralForm(Math.abs(Math.round(count)), one, few, many)

const PERIOD_LABELS: Record<string, string> = {
  '7d': '7 днів',
  '30d': '30 днів',
  '90d': '90 днів',
  '365d': '365 днів',
  all: 'весь час',
}
export function periodLabel(code: string): string {
  if (!code.startsWith('r:')) return PERIOD_LABELS[code] ?? code
  const [, from, to] = code.split(':')
  return shortRange([from, to])
    .map((day) => day || '?')
    .join(' – ')
}

/**
 * A sum as people type or paste it: "1 500", "$1,200.50", "12 грн". Of comma and point the last one is the decimal sign
 * when both occur, a single one always is, and several of one kind group thousands. Not a number: null.
 */
export function parseAmount(text: string | number | null | undefined): number | null {
  if (typeof text === 'number') return Number.isFinite(text) ? text : null
  // The last point of "12 500,50 грн." is no decimal sign, also where a field has dropped the letters.
  let [plain = ''] = /^[+-]?[\d.,]*\d/.exec(String(text ?? '').replace(/[\s$€₴]/g, '')) ?? []
  const comma = plain.lastIndexOf(',')
  const point = plain.lastIndexOf('.')
  if (comma >= 0 && point >= 0) {
    const grouping = comma > point ? /\./g : /,/g
    plain = plain.replace(grouping, '')
  } else if (/^\D?\d{1,3}([.,]\d{3}){2,}$/.test(plain)) plain = plain.replace(/[.,]/g, '')
  const leading = /^[+-]?(\d+([.,]\d*)?|[.,]\d+)/.exec(plain)?.[0]
  return leading ? Number(leading.replace(',', '.')) : null
}

/** "+380…", or nothing when the text can't be a phone number. Of two numbers it is the first. */
export function normalizePhoneUa(text: string | null | undefined): string {
  let phone = String(text ?? '')
    .replace(/[^\d+]/g, '')
    .replace(/^(\+?(38)?0\d{9})\+?(38)?0\d{9}.*/, '$1')
  if (phone.startsWith('0')) phone = `+38${phone}`
  else if (phone && !phone.startsWith('+')) phone = `+${phone}`
  return phone.length < 12 ? '' : phone
}

/** As people write it: with a comma, without grouping. */
export const decimalComma = (value: number | string): string => String(value).replace('.', ',')
/** To two decimals, halves up: also 284.715, which a computer holds as a little less. */
export const toHundredths = (value: number): number => Math.round(value * 100 + 1e-6) / 100

/** How goods are matched by their article. */
export const normKey = (value: unknown): string =>
  String(value ?? '')
    .trim()
    .toLowerCase()

/** What a search compares: keyboards and names write the apostrophe in several ways. */
export const searchText = (value: unknown): string => normKey(value).replace(/[ʼ’`]/g, "'")

export const countBadge = (count: number): string => (count > 99 ? '99+' : String(count))

/** The parts that are there, with a dot between them. */
export const dotted = (...parts: unknown[]) => parts.filter(Boolean).join(' · ')

export const fullName = (...names: (string | null | undefined)[]): string =>
  names
    .map((name) => name?.trim())
    .filter(Boolean)
    .join(' ')
