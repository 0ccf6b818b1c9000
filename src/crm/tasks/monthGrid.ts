/*
 * Does the month calendar's date arithmetic and groups tasks by the local day they are due.
 */
import { parseDateNoon, shiftDay } from '@/core/dayTexts'
import { localDay, parseServerDate } from '@/core/time'
import type { TaskRecord } from '../task'

// A month is written "YYYY-MM".

/** Six weeks of days, from the Monday on or before the month's first. */
export function monthGrid(month: string): string[] {
  const first = `${month}-01`
  // getDay counts from Sunday as 0; this turns it into days since Monday. July 2026 begins on a
  // Wednesday: (3 + 6) % 7 = 2, so the grid starts on 29 June.
  const sinceMonday = (parseDateNoon(first).getDay() + 6) % 7
  return Array.from({ length: 42 }, (_, index) => shiftDay(first, index - sinceMonday))
}

export function shiftMonth(month: string, by: number): string {
  const date = parseDateNoon(`${month}-01`)
  // Date carries over the year: "2026-01" by -1 gives "2025-12". Starting from the first keeps
  // short months from overflowing.
  date.setMonth(date.getMonth() + by)
  return localDay(date).slice(0, 7)
}

export function monthTitle(month: string): string {
  const name = parseDateNoon(`${month}-01`).toLocaleDateString('uk-UA', { month: 'long' })
  return `${name.charAt(0).toUpperCase()}${name.slice(1)} ${month.slice(0, 4)}`
}

export function tasksByDay(tasks: readonly TaskRecord[]): Map<string, TaskRecord[]> {
  const days = new Map<string, TaskRecord[]>()
  for (const task of tasks) {
    const due = parseServerDate(task.due_at)
    // Tasks without a due time are left out; the others keep their given order within a day.
    if (due) days.set(localDay(due), [...(days.get(localDay(due)) ?? []), task])
  }
  return days
}
