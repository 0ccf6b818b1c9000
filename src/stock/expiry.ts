/*
 * Turns dates of stock into short labels with an urgency. expiryBadge judges a single day against
 * today; rowExpiry puts a row's expired and expiring quantities before that badge and words the
 * result for the list. Days are counted in Kyiv's calendar unless the caller hands over its own
 * today.
 */
import { parseDateNoon, shiftDay } from '@/core/dayTexts'
import { DAY } from '@/core/durations'
import { isoToDmy, kyivDay, kyivToday, parseServerDate } from '@/core/time'
import { type MasterStockRecord, USUAL_EXPIRY_ALERT_DAYS } from './stock'

/** "DD.MM.YYYY" of a calendar day, or of Kyiv's at a server time: papers of the stock may have come as its midnight. */
export function fullDay(value: string | null | undefined): string {
  // A plain ISO day has 10 characters and skips parsing; a longer value is a moment and is first
  // turned into its day in Kyiv.
  const moment = value && value.length > 10 ? parseServerDate(value) : null
  return isoToDmy(moment ? kyivDay(moment) : value)
}
/** "DD.MM.YY" */
export const dayWithYear = (value: string | null | undefined) => fullDay(value).replace(/\d\d(\d\d)$/, '$1')

/**
 * Zero days count as no term and give null, just as a missing day does.
 */
export const addDaysIso = (day: string | null | undefined, days: number | null | undefined) =>
  day && days ? shiftDay(day, days) : null

export interface ExpiryBadge {
  label: string
  /** Below 0 once the day is past. */
  left: number
  tone: 'negative' | 'warning' | 'neutral'
  text: string | null
}
export function expiryBadge(
  day: string | null | undefined,
  alertDays?: number | null,
  today = kyivToday(),
): ExpiryBadge | null {
  if (!day) return null
  // Rounding absorbs the hour that a clock change adds or takes: 71 hours are 2.96 days and give
  // 3.
  const left = Math.round((parseDateNoon(day).getTime() - parseDateNoon(today).getTime()) / DAY)
  const label = `до ${dayWithYear(day)}`
  if (left < 0) return { label, left, tone: 'negative', text: `прострочено ${-left} дн` }
  // The limit itself still warns: with alertDays of 30, 30 days left is a warning and 31 is
  // neutral. An alertDays of 0 is kept, as ?? replaces only null and undefined.
  if (left > (alertDays ?? USUAL_EXPIRY_ALERT_DAYS)) return { label, left, tone: 'neutral', text: null }
  return { label, left, tone: 'warning', text: left === 0 ? 'спливає сьогодні' : `спливає за ${left} дн` }
}

interface RowExpiry {
  tone: ExpiryBadge['tone']
  text: string
  hint?: string
}
/** The most urgent thing to say of a row's dates. */
export function rowExpiry(row: MasterStockRecord): RowExpiry | null {
  const { track_expiry, expired_qty, expiring_qty, next_expiry, expiry_alert_days = USUAL_EXPIRY_ALERT_DAYS } = row
  // Quantities already counted are shown even when tracking is off for the row.
  if (!track_expiry && !expired_qty && !expiring_qty) return null
  if (expired_qty > 0) {
    const hint = 'Є прострочені партії — спишіть або поверніть постачальнику (кнопка «+» → партії)'
    return { tone: 'negative', text: `прострочено ${expired_qty} шт`, hint }
  }
  const badge = expiryBadge(next_expiry, expiry_alert_days)
  if (!badge) return null
  // Written as a negation so that a missing quantity lands here too. The tone follows the
  // quantity, not the badge's own tone.
  if (!(expiring_qty > 0)) return { tone: 'neutral', text: badge.label }
  const hint = `${expiring_qty} шт спливає протягом ${expiry_alert_days} дн — варто дати знижку`
  return { tone: 'warning', text: `${badge.text ?? 'спливає'} · ${expiring_qty} шт`, hint }
}
