import type { ExpenseFields } from './expense'

export type Charged = Pick<ExpenseFields, 'date' | 'recurring' | 'end_date'>
/** Both included. */
interface Days {
  from: string
  to: string
}

const monthNumber = (day: string) => Number(day.slice(0, 4)) * 12 + Number(day.slice(5, 7)) - 1

/** That day of the month, or a short month's last. */
function dayIn(month: number, wanted: number): string {
  const date = new Date(Date.UTC(Math.floor(month / 12), (month % 12) + 1, 0))
  date.setUTCDate(Math.min(wanted, date.getUTCDate()))
  return date.toISOString().slice(0, 10)
}

/** The days of a period on which an expense is charged. A monthly one never is after its end, nor ahead of time. */
export function chargeDays({ date, recurring, end_date }: Charged, { from, to }: Days, today: string): string[] {
  if (!recurring) return date >= from && date <= to ? [date] : []
  const days: string[] = []
  const lastMonth = Math.min(monthNumber(to), monthNumber(today))
  for (let month = Math.max(monthNumber(date), monthNumber(from)); month <= lastMonth; month++)
    days.push(dayIn(month, Number(date.slice(8))))
  return days.filter((day) => day >= from && day <= to && day <= today && day <= (end_date ?? day))
}

const MOST_YEARS = 19
/**
 * The period whose list has an expense for certain, also after somebody has moved it by some months. A monthly one has to be
 * looked for until now: reports may not count the years in which it began.
 */
export function wideDays({ date, recurring, end_date }: Charged, today: string): [from: string, to: string] {
  const yearOf = (day: string) => Number(day.slice(0, 4))
  const last = Math.max(yearOf(date), recurring ? yearOf(end_date ?? today) : 0) + 1
  return [`${Math.max(yearOf(date) - 1, last - MOST_YEARS + 1)}-01-01`, `${last}-12-31`]
}

/** Whether the list of a period has it. One that is entered ahead would vanish on saving, and be entered again. */
export const isListed = (expense: Charged, period: Days, today: string): boolean =>
  chargeDays(expense, period, today).length > 0 || (expense.date > today && period.to >= today)
