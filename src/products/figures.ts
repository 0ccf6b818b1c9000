import { formatNumber } from '@/core/format'
import { parseServerDate } from '@/core/time'

/** Whole, whatever the account prefers for its sums; a dash for what is not known. */
export const whole = (value: number | null | undefined) => formatNumber(value, 0)

export const shownTime = (time: string | null | undefined) =>
  parseServerDate(time)?.toLocaleString('uk-UA', { dateStyle: 'short', timeStyle: 'short' }) ?? ''

/** The colour of a figure that is good above `slack` and bad as far below zero. */
export const inkOfSign = (value: number, slack = 0) =>
  value > slack ? 'positive' : value < -slack ? 'negative' : 'quiet'
