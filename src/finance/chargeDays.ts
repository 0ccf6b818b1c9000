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

/** Whether the list of a period has it. One that is entered ahead would vanish on saving, and be entered again. */
export const isListed = (expense: Charged, period: Days, today: string): boolean =>
  chargeDays(expense, period, today).length > 0 || (expense.date > today && period.to >= today)
