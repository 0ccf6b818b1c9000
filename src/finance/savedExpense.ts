import { showToast } from '@/core/events'
import { isoToDmy, localToday } from '@/core/time'
import type { ExpenseFields } from './expense'
import type { DateRange } from './financePeriods'

type Charged = Pick<ExpenseFields, 'date' | 'recurring' | 'end_date'>

/** Whether the list of a period has it. One that reaches today also has what is still ahead. */
export function isListed({ date, recurring, end_date }: Charged, [from, to]: DateRange, today = localToday()): boolean {
  const lastDay = recurring ? end_date : date
  return (to >= today || date <= to) && (lastDay === null || lastDay >= from)
}

/** Not seeing it in the list, its owner would enter it again. */
export function tellSaved(expense: Charged, range: DateRange) {
  if (isListed(expense, range)) return
  const text = `Вона від ${isoToDmy(expense.date)}, тож у списку за обраний період її немає.`
  showToast({ ok: true, title: 'Витрату збережено', text })
}
