import { daysFrom } from '@/core/dayTexts'
import { clockOf, localDay, localToday, parseServerDate, shortDay } from '@/core/time'
import { dueFromField, usualDue } from '@/crm/task'

/** The local day of a due time as a date field holds it; a bare date is that day everywhere. */
export function dueDay(dueAt: string | null | undefined): string {
  if (dueAt?.length === 10) return dueAt
  const due = parseServerDate(dueAt)
  return due ? localDay(due) : ''
}

export function taskDueLabel(dueAt: string | null | undefined, today = localToday()) {
  const day = dueDay(dueAt)
  if (!day) return null
  const days = daysFrom(today, day)
  if (days < 0) return { label: `${-days}д тому`, overdue: true }
  const label = ['сьогодні', 'завтра'][days] ?? shortDay(day)
  // A bare date has no hour.
  const due = dueAt?.length === 10 ? null : parseServerDate(dueAt)
  return due ? { label: `${label} ${clockOf(due)}`, overdue: due.getTime() < Date.now() } : { label, overdue: false }
}

/**
 * A day that was left as it is keeps its hour, at which the reminder comes. Another one gets the usual hour by the user's own
 * clock: the service would take a bare day for nine in Kyiv.
 */
export const dueToSave = (day: string, stored: string | null = null) =>
  day === dueDay(stored) ? stored : dueFromField(day && usualDue(day))
