import type { ExpenseFields } from '@/finance/expense'
import { kyivDay } from '../core/days'
import { splitSum, sumOf } from '../core/money'
import { accountLines, type DayRange, isInRange, type ReportCall } from './reportScope'
import { groupBy } from './sums'

export interface ExpenseFacts extends ExpenseFields {
  id: number
}
declare module '../core/facts' {
  interface Facts {
    expense: ExpenseFacts
  }
}

const monthNumber = (day: string) => Number(day.slice(0, 4)) * 12 + Number(day.slice(5, 7)) - 1

/** That day of the month, or a short month's last. */
function dayIn(month: number, wanted: number): string {
  const date = new Date(Date.UTC(Math.floor(month / 12), (month % 12) + 1, 0))
  date.setUTCDate(Math.min(wanted, date.getUTCDate()))
  return date.toISOString().slice(0, 10)
}

/** The days of a period on which an expense is charged. A monthly one never is after its end, nor ahead of time. */
export function chargeDays(
  { date, recurring, end_date }: Pick<ExpenseFields, 'date' | 'recurring' | 'end_date'>,
  range: DayRange,
  today: string,
): string[] {
  if (!recurring) return isInRange(date, range) ? [date] : []
  const days: string[] = []
  const lastMonth = Math.min(monthNumber(range.to), monthNumber(today))
  for (let month = Math.max(monthNumber(date), monthNumber(range.from)); month <= lastMonth; month++)
    days.push(dayIn(month, Number(date.slice(8))))
  return days.filter((day) => isInRange(day, range) && day <= today && day <= (end_date ?? day))
}

/** Where a part of an expense belongs. Null: there was no turnover to tell by. */
interface Bearer {
  shop_id: number | null
  marketplace: string | null
}
export interface ExpenseShare extends Bearer {
  expense_id: number
  day: string
  category: string
  amount: number
}

function turnovers(call: ReportCall, range: DayRange) {
  const groups = groupBy(accountLines(call, range), ({ shop_id, marketplace }) => `${shop_id}:${marketplace}`)
  return [...groups.values()]
    .map((own) => ({
      shop_id: own[0].shop_id,
      marketplace: own[0].marketplace,
      revenue: sumOf(own, (one) => one.revenue),
    }))
    .filter(({ revenue }) => revenue > 0)
}

/** Where nothing was sold, a shared expense falls on all working ФОПи alike. */
function idleBearers({ store }: ReportCall, { shop_id, marketplace }: Bearer) {
  const working = store.shop.all().filter(({ is_active }) => is_active !== false)
  const shops = shop_id === null && working.length > 0 ? working.map(({ id }) => id) : [shop_id]
  return shops.map((id) => ({ shop_id: id, marketplace, revenue: 0 }))
}

/** The period's expenses, cut by turnover into parts of one ФОП on one marketplace: however grouped, they add up alike. */
export function expenseShares(call: ReportCall, range: DayRange): ExpenseShare[] {
  const today = kyivDay(call.now)
  const sold = turnovers(call, range)
  return call.store.expense.all().flatMap((expense) => {
    const selling = sold
      .filter(({ shop_id }) => shop_id === (expense.shop_id ?? shop_id))
      .filter(({ marketplace }) => marketplace === (expense.marketplace ?? marketplace))
    const bearers = selling.length > 0 ? selling : idleBearers(call, expense)
    const weights = bearers.map(({ revenue }) => revenue)
    const parts = splitSum(expense.amount, weights)
    return chargeDays(expense, range, today).flatMap((day) =>
      bearers.map(({ shop_id, marketplace }, position) => ({
        expense_id: expense.id,
        day,
        shop_id,
        marketplace,
        category: expense.category,
        amount: parts[position] ?? 0,
      })),
    )
  })
}

/** The largest first. */
export const byCategory = (shares: readonly ExpenseShare[]): [category: string, amount: number][] =>
  [...groupBy(shares, ({ category }) => category)]
    .map(([category, own]): [string, number] => [category, sumOf(own, ({ amount }) => amount)])
    .sort(([, one], [, other]) => other - one)
