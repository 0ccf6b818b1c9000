import { formatNumber } from '@/core/format'
import { parseServerDate } from '@/core/time'

/** Whole, whatever the account prefers for its sums; a dash for what is not known. */
export const whole = (value: number | null | undefined) => formatNumber(value, 0)

const TIME_FORMS = {
  clock: { hour: '2-digit', minute: '2-digit' },
  date: { dateStyle: 'short', timeStyle: 'short' },
} as const
export const shownTime = (time: string | null | undefined, form: keyof typeof TIME_FORMS) =>
  parseServerDate(time)?.toLocaleString('uk-UA', TIME_FORMS[form]) ?? ''

/** The colour of a figure that is good above `slack` and bad as far below zero. */
export const inkOfSign = (value: number, slack = 0) =>
  value > slack ? 'positive' : value < -slack ? 'negative' : 'quiet'
