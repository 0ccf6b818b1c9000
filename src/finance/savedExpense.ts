import { showToast } from '@/core/events'
import { isoToDmy, kyivToday } from '@/core/time'
import { type Charged, isListed } from './chargeDays'
import type { DateRange } from './financePeriods'

/** Why the list of these days lacks an expense; null where it has it. Reports count from the day `since`. */
export function whyUnlisted(expense: Charged, [from, to]: DateRange, since: string, today: string): string | null {
  const isListedFrom = (first: string) => isListed(expense, { from: first, to }, today)
  if (isListedFrom(since > from ? since : from)) return null
  // No other period would show it either.
  const isBeforeReports = expense.recurring ? isListedFrom(from) : expense.date < since
  if (isBeforeReports) return `За вашими налаштуваннями аналітика рахує з ${isoToDmy(since)}`
  return expense.recurring ? 'За обраний період вона не списується' : `Вона від ${isoToDmy(expense.date)}`
}

/** Not seeing it in the list, its owner would enter it again. */
export function tellSaved(expense: Charged, range: DateRange) {
  const why = whyUnlisted(expense, range, window.__kxUiPrefs?.analytics_since ?? '', kyivToday())
  if (why) showToast({ ok: true, title: 'Витрату збережено', text: `${why}, тож у списку її немає.` })
}
