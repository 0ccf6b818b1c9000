/*
 * Words figures, days and typed text for the ad screens, and compares records by the texts inside
 * them. Hryvnias go through the shared formatter, while dollars build on adsFormatNumber and its
 * minus sign.
 */
import { DAY } from '@/core/durations'
import { formatFixed } from '@/core/figures'
import { formatUah, parseAmount, pluralForm } from '@/core/format'
import { kyivToday, parseServerDate } from '@/core/time'

type Figure = number | null | undefined

export const adsFormatNumber = (value: Figure, digits = 0) => formatFixed(value || 0, digits).replace('-', '−')
/**
 * Rounding -0.4 gives -0, which the `|| 0` above turns into a plain 0, so no minus is shown.
 */
export const adsFormatSigned = (value: Figure) => adsFormatNumber(Math.round(value ?? 0))
export const adsFormatUah = (value: Figure) => formatUah(value)
/**
 * The sign must stay ahead of the dollar: −12,50 becomes −$12,50. The optional match also succeeds
 * on a positive sum, which simply gains the $.
 */
export const adsFormatUsd = (value: Figure) =>
  value == null ? '—' : adsFormatNumber(value, 2).replace(/^−?/, (sign) => `${sign}$`)
export const adsFormatMoney = (value: Figure, currency: string) =>
  currency === 'UAH' ? adsFormatUah(value) : adsFormatUsd(value)

export const adsParseNumber = parseAmount
export const adsParseTime = parseServerDate

/** "2 кампанії" */
export const adsCount = (count: number, one: string, few: string, many: string) =>
  `${count} ${pluralForm(count, one, few, many)}`
export const creativesCount = (count: number) => adsCount(count, 'креатив', 'креативи', 'креативів')

/**
 * A missing day gives an empty text, and a day still to come reads as today.
 */
export function adsDaysAgo(day: string | null | undefined): string {
  if (!day) return ''
  const days = Math.round((Date.parse(kyivToday()) - Date.parse(day)) / DAY)
  if (days <= 0) return 'сьогодні'
  return days === 1 ? 'вчора' : `${days} дн. тому`
}

/** A server may tidy what was typed. */
export const tidied = (text: string) => text.trim().replace(/\s+/g, ' ')
/** All texts in a record, at any depth. */
export const textsOf = (value: unknown): string[] =>
  typeof value === 'string' ? [tidied(value)].filter(Boolean) : Object.values(value ?? {}).flatMap(textsOf)
export const haveSameTexts = (one: unknown, other: unknown) =>
  textsOf(one).toSorted().join('\n') === textsOf(other).toSorted().join('\n')
