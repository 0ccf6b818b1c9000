/*
 * Formats counts, money, durations and server times for the operator's screens, and holds a few
 * small checks on users. The time formatters are built by ofTime, which parses once and returns a
 * fixed text for a time that cannot be read, so the inner functions always get a real date.
 */
import { DAY, MINUTE } from '@/core/durations'
import { decimalComma, formatNumber } from '@/core/format'
import { clockOf, dayAndMonth, isoToDmy, kyivDay, kyivToday, localDay, parseServerDate } from '@/core/time'

type Time = string | null | undefined

export const parseServerTime = (time: Time): number | null => parseServerDate(time)?.getTime() ?? null

export function isOnline({ last_seen_at }: { last_seen_at?: Time }, now = Date.now()): boolean {
  const seen = parseServerTime(last_seen_at)
  // Online means seen less than five minutes ago. A time up to two minutes ahead also counts,
  // which allows for clocks that differ.
  return seen !== null && now - seen < 5 * MINUTE && now - seen > -2 * MINUTE
}

const digitsOf = (text: string) => text.replace(/\D/g, '')
/** Phones are searched for as people write them: "067 123-45-67", also without the country that one of both has. */
export function isPhoneFound(phone: string | null, wanted: string): boolean {
  // The last nine digits leave out the country code and the leading zero: "067 123-45-67" becomes
  // 671234567, which is found in 380671234567.
  const digits = digitsOf(wanted).slice(-9)
  // Under five digits nothing is found. Without this bound a search with no digits would match
  // every phone, as each text includes the empty one.
  return digits.length >= 5 && digitsOf(phone ?? '').includes(digits)
}

export const userDisplayName = (user: { full_name?: string | null; email: string }) => user.full_name || user.email

export const fmtCount = (count: number | null | undefined) => formatNumber(count ?? 0, 0)
export const fmtUah = (sum: number | null | undefined) => `₴${fmtCount(sum)}`
export const fmtUsd = (sum: number | null | undefined, decimals = 2) => `$${(sum ?? 0).toFixed(decimals)}`
export const fmtSignedUsd = (sum = 0) => `${sum < 0 ? '−' : ''}$${decimalComma(Math.abs(sum).toFixed(2))}`
/**
 * Whole days from ten up, the given fraction below: 12.6 gives 13, while 3.5 stays as it is.
 */
export const fmtDaysLeft = (days: number) => decimalComma(days >= 10 ? Math.round(days) : days)

export function fmtMinutes(minutes: number | null | undefined): string {
  if (!minutes || minutes < 60) return `${minutes ?? 0} хв`
  // 135 gives "2г 15хв" and 120 gives "2г".
  return `${Math.floor(minutes / 60)}г${minutes % 60 ? ` ${minutes % 60}хв` : ''}`
}

/** "05.03.2026" */
const dayOf = (date: Date) => isoToDmy(localDay(date))

/** A formatter of server times, with what it gives for one that cannot be read. */
const ofTime = (empty: string, format: (date: Date) => string) => (time: Time) => {
  const date = parseServerDate(time)
  return date ? format(date) : empty
}

export const fmtClock = ofTime('', clockOf)
export const fmtDayMonth = ofTime('', dayAndMonth)
export const fmtDayMonthTime = ofTime('', (date) => `${dayAndMonth(date)} ${clockOf(date)}`)
/**
 * Cuts the century from the year: "05.03.2026" becomes "05.03.26".
 */
export const fmtShortDate = ofTime('—', (date) => dayOf(date).replace(/..(..)$/, '$1'))
export const fmtDateTime = ofTime('—', (date) => `${dayOf(date)}, ${clockOf(date)}`)

export const fmtDaysAgo = ofTime('—', (date) => {
  // Counts spans of 24 hours, not calendar days, so 20 hours ago is still "сьогодні". Rounding
  // down makes a time 12 hours ahead -1, shown as "за 1д".
  const days = Math.floor((Date.now() - date.getTime()) / DAY)
  if (days < 0) return `за ${-days}д`
  if (days < 2) return days === 0 ? 'сьогодні' : 'вчора'
  if (days < 30) return `${days}д тому`
  return days < 365 ? `${Math.floor(days / 30)}міс тому` : `${Math.floor(days / 365)}р тому`
})

export const fmtAgoShort = ofTime('', (date) => {
  const minutes = Math.floor((Date.now() - date.getTime()) / MINUTE)
  const hours = Math.floor(minutes / 60)
  // A time in the future gives negative minutes and so also reads "щойно".
  if (minutes < 60) return minutes < 1 ? 'щойно' : `${minutes} хв`
  if (hours < 24) return `${hours} год`
  return hours < 7 * 24 ? `${Math.floor(hours / 24)} д` : dayAndMonth(date)
})

let kyivClock: Intl.DateTimeFormat | undefined
export const fmtKyivDayTime = ofTime('—', (date) => {
  // Built on first use and kept, since creating an Intl formatter is costly next to using it.
  kyivClock ??= new Intl.DateTimeFormat('uk-UA', { timeZone: 'Europe/Kyiv', timeStyle: 'short' })
  const [day, today, clock] = [kyivDay(date), kyivToday(), kyivClock.format(date)]
  if (day === today) return `сьогодні о ${clock}`
  if (day === kyivDay(Date.now() - DAY)) return `вчора о ${clock}`
  const isThisYear = day.slice(0, 4) === today.slice(0, 4)
  // The year is left out when it is the current one in Kyiv: "05.03" against "05.03.2025".
  return `${isoToDmy(day).slice(0, isThisYear ? 5 : 10)} о ${clock}`
})
