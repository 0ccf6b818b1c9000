import { mayUseShop } from '@/core/access'
import { addDays, DAY, kyivDay } from '../core/days'
import { accountOf, commonBeside } from '../core/facts'
import { field } from '../core/fields'
import { type RouteCall, refuse } from '../core/route'
import { runningFirstSyncs } from '../shops/firstSync'
import { type SoldLine, soldLines } from './soldLines'

export type ReportCall = Pick<RouteCall<unknown>, 'store' | 'user' | 'now' | 'isShopShown'>

/** Days in Kyiv, both included. */
export interface DayRange {
  from: string
  to: string
}

export const isInRange = (day: string, { from, to }: DayRange): boolean => day >= from && day <= to
export const dayCount = ({ from, to }: DayRange): number => (Date.parse(to) - Date.parse(from)) / DAY + 1
export const daysOf = (range: DayRange): string[] =>
  Array.from({ length: dayCount(range) }, (_, position) => addDays(range.from, position))

/** So many days, the last of them today. */
export const lastDays = (count: number, now: Date): DayRange => ({
  from: addDays(kyivDay(now), 1 - count),
  to: kyivDay(now),
})
/** As many days again, just before these. */
export const rangeBefore = (range: DayRange): DayRange => ({
  from: addDays(range.from, -dayCount(range)),
  to: addDays(range.from, -1),
})

/** The first day whose orders the owner wants in reports; empty for all time. */
export function analyticsSince({ store }: Pick<ReportCall, 'store'>): string {
  const since = commonBeside(store).account.get(accountOf(store))?.ui_prefs?.analytics_since
  return typeof since === 'string' ? since : ''
}

/**
 * The days of a period that reports count: those before the owner's first day would bring expenses without sales, and
 * lower every average. None may be left.
 */
export function countedRange(call: Pick<ReportCall, 'store'>, { from, to }: DayRange): DayRange {
  const since = analyticsSince(call)
  const first = since > from ? since : from
  return { from: first > to ? addDays(to, 1) : first, to }
}

/**
 * What these days are compared with; nothing, unless reports count all of it, and all of it has come. Orders that begin in
 * the middle of it would tell of growth that never was.
 */
export function comparedRange(call: ReportCall, range: DayRange, marketplace = 'all'): DayRange | undefined {
  const before = rangeBefore(range)
  const first = soldLines(call.store).find(isShown(call, marketplace))
  if (!first || first.day > before.from) return undefined
  if (runningFirstSyncs(call.store).some(({ entity }) => entity === 'orders')) return undefined
  return dayCount(range) > 0 && before.from >= analyticsSince(call) ? before : undefined
}

/** The sold lines of all ФОПи that reports count in these days: only to share something out by them. */
export function accountLines(call: Pick<ReportCall, 'store'>, range: DayRange): SoldLine[] {
  const lines = soldLines(call.store)
  const { from, to } = countedRange(call, range)
  const until = placeOf(lines, (day) => day > to)
  return lines.slice(
    placeOf(lines, (day) => day >= from),
    until,
  )
}
/** Where those days begin among the lines of years, which go by their day. */
function placeOf(lines: readonly SoldLine[], isLater: (day: string) => boolean): number {
  let [first, end] = [0, lines.length]
  while (first < end) {
    const middle = Math.floor((first + end) / 2)
    if (isLater(lines[middle]?.day ?? '')) end = middle
    else first = middle + 1
  }
  return first
}

/**
 * For reports that set the ФОПи side by side, whichever of them is chosen in the header: whether a member may see this
 * one. What belongs to no ФОП is everybody's.
 */
export const isPermitted =
  ({ user }: Pick<ReportCall, 'user'>) =>
  ({ shop_id }: { shop_id: number | null }): boolean =>
    shop_id === null || mayUseShop(user, shop_id)

export const permittedLines = (call: ReportCall, range: DayRange): SoldLine[] =>
  accountLines(call, range).filter(isPermitted(call))

/** Whether something belongs to the chosen ФОП, to those that a member may see, and to this marketplace. */
export const isShown =
  ({ isShopShown }: Pick<ReportCall, 'isShopShown'>, marketplace = 'all') =>
  (one: { shop_id: number | null; marketplace: string | null }): boolean =>
    isShopShown(one.shop_id) && (marketplace === 'all' || one.marketplace === marketplace)

/** The sold lines that this person's screen is about. */
export const shownLines = (call: ReportCall, range: DayRange, marketplace = 'all'): SoldLine[] =>
  accountLines(call, range).filter(isShown(call, marketplace))

const LONGEST_DAYS = 20 * 366

export const RANGE_QUERY = { from: field.day(), to: field.day() }
export const MARKETPLACE_QUERY = { marketplace: field.text(40).default('all') }
export const PERIOD_QUERY = { period: field.period().default('30d'), ...MARKETPLACE_QUERY }

export function askedRange({ from, to }: DayRange): DayRange {
  if (from > to) refuse(422, 'Початок періоду пізніший за його кінець')
  if (dayCount({ from, to }) > LONGEST_DAYS) refuse(422, 'Задовгий період: до 20 років')
  return { from, to }
}

/** The days of "30d" or "r:<first>:<last>"; "all" begins with the first sale that reports count. */
export function askedPeriod(call: ReportCall, period: string): DayRange {
  const [kind, from = '', to = ''] = period.split(':')
  if (kind === 'r') return askedRange({ from, to })
  const count = Number.parseInt(period, 10)
  if (count > 0 && count <= LONGEST_DAYS) return lastDays(count, call.now)
  const today = kyivDay(call.now)
  return { from: permittedLines(call, { from: '', to: today })[0]?.day ?? today, to: today }
}

export const periodRange = (call: ReportCall, period: string): DayRange => countedRange(call, askedPeriod(call, period))
