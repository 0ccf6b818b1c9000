import { showToast } from '@/core/events'
import { isoToDmy, localToday } from '@/core/time'
import { type Charged, isListed } from './chargeDays'
import type { DateRange } from './financePeriods'

/** Not seeing it in the list, its owner would enter it again. */
export function tellSaved(expense: Charged, [from, to]: DateRange) {
  const since = window.__kxUiPrefs?.analytics_since ?? ''
  if (isListed(expense, { from: since > from ? since : from, to }, localToday())) return
  const why = expense.recurring ? 'За обраний період вона не списується' : `Вона від ${isoToDmy(expense.date)}`
  showToast({ ok: true, title: 'Витрату збережено', text: `${why}, тож у списку її немає.` })
}
