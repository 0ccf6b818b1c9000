/*
 * Turns a device session into the texts of its row: a title, a line of details and the time since
 * a date. Missing parts are left out or replaced.
 */
import { DAY } from '@/core/durations'
import { dotted } from '@/core/format'
import { parseServerDate } from '@/core/time'
import type { DeviceSessionRecord } from '../records'

/**
 * A country that isn't listed is shown by its code, as `JP` is.
 */
const COUNTRY_NAMES: Record<string, string> = {
  UA: 'Україна',
  PL: 'Польща',
  DE: 'Німеччина',
  US: 'США',
  GB: 'Велика Британія',
  NL: 'Нідерланди',
  CZ: 'Чехія',
  SK: 'Словаччина',
  MD: 'Молдова',
  FI: 'Фінляндія',
  FR: 'Франція',
  IT: 'Італія',
  ES: 'Іспанія',
  TR: 'Туреччина',
  AT: 'Австрія',
  RO: 'Румунія',
  LT: 'Литва',
  LV: 'Латвія',
  EE: 'Естонія',
  HU: 'Угорщина',
  BG: 'Болгарія',
  IL: 'Ізраїль',
  CA: 'Канада',
}

/** Counts whole periods of 24 hours, not calendar days. */
export function formatDaysAgo(time: string | null | undefined, now = Date.now()): string {
  const date = parseServerDate(time)
  if (!date) return ''
  // 23 hours give 0 and 26 give 1. A time slightly ahead of this clock gives -1, which also reads
  // as today.
  const days = Math.floor((now - date.getTime()) / DAY)
  if (days <= 0) return 'сьогодні'
  return days === 1 ? 'вчора' : `${days}д тому`
}

export const deviceTitle = ({ label, browser, os }: DeviceSessionRecord) => label || dotted(browser, os) || 'Пристрій'

export function deviceLine({ os, country = '', ip, ip_count, started_at }: DeviceSessionRecord, now?: number): string {
  // The dash appears when both the country and the address are empty.
  const place = dotted(COUNTRY_NAMES[country] ?? country, ip) || '—'
  // The shown address is one of the count, so 3 gives `+2`.
  const further = ip_count > 1 ? ` (+${ip_count - 1} IP)` : ''
  return dotted(os, place + further, `вперше ${formatDaysAgo(started_at, now)}`)
}
