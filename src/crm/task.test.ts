/*
 * Checks the rules for tasks that need no server: labels and counts by due time, the usual due
 * time, the way through a date-time field and back, links, the number to call back, the month grid
 * and mentions. Functions that depend on the present get it as an argument, so the real date plays
 * no part.
 */
import { expect, test, vi } from 'vitest'
import { completeMention, suggestedPeople } from './mentions'
import {
  countTasks,
  dueFromField,
  dueToField,
  phoneToCallBack,
  type TaskRecord,
  taskDueLabel,
  taskLinkOf,
  usualDue,
} from './task'
import { monthGrid, shiftMonth } from './tasks/monthGrid'

/**
 * Local noon, as the string names no zone; the due times in the table are read the same way.
 */
const NOW = new Date('2026-06-10T12:00')

// Days are calendar days, not spans of 24 hours: 8 June at 23:00 is 37 hours back but reads as 2
// days. Soon means less than an hour ahead, and from the seventh day on the date itself is shown.
test.each([
  ['2026-06-10T12:40', 'Сьогодні · 12:40', false, true],
  ['2026-06-10T11:20', 'Сьогодні · 11:20', true, false],
  ['2026-06-11T00:05', 'Завтра · 00:05', false, false],
  ['2026-06-09T23:55', 'Вчора · 23:55', true, false],
  ['2026-06-08T23:00', 'Прострочено 2 дн', true, false],
  ['2026-06-07T10:00', 'Прострочено 3 дн', true, false],
  ['2026-06-12T09:00', 'Через 2 дн · 09:00', false, false],
  ['2026-06-16T23:00', 'Через 6 дн · 23:00', false, false],
  ['2026-06-17T11:00', '17 черв. · 11:00', false, false],
])('a task due at %s reads "%s"', (local, text, overdue, soon) => {
  expect(taskDueLabel(new Date(local).toISOString(), NOW)).toEqual({ text, overdue, soon })
})

test('tasks are counted by the own day, also where it is tomorrow in Kyiv already', () => {
  // Set before any date is built, because the strings below are read as local time. 18:30 in New
  // York is 01:30 of the next day in Kyiv, yet it must count as today.
  vi.stubEnv('TZ', 'America/New_York')
  const due = (due_at: string | null, completed_at: string | null = null) =>
    ({ due_at: due_at && new Date(due_at).toISOString(), completed_at }) as TaskRecord
  const days = [
    '2026-06-10T11:20',
    '2026-06-10T18:30',
    '2026-06-11T00:05',
    '2026-06-16T23:00',
    '2026-06-17T09:00',
    null,
  ]
  const tasks = [...days.map((day) => due(day)), due('2026-06-10T18:30', '2026-06-10T10:00Z')]
  // The finished task is left out, and the undated one counts only as open. The week holds 10 June
  // at 18:30, 11 June and 16 June; 17 June is seven days away and falls outside.
  expect(countTasks(tasks, new Date('2026-06-10T12:00'))).toEqual({ open: 6, overdue: 1, today: 1, week: 3 })
  vi.unstubAllEnvs()
})

// Today's hour is the next full one but at least nine: 08:59 gives 9 and 12:40 gives 13. 23:10
// would give 24, so it becomes 23:59.
test.each([
  ['2026-06-11', '12:40', '2026-06-11T09:00'],
  ['2026-06-10', '08:59', '2026-06-10T09:00'],
  ['2026-06-10', '12:40', '2026-06-10T13:00'],
  ['2026-06-10', '23:10', '2026-06-10T23:59'],
])('a task begun for %s on 10 June at %s is due at %s, never before now', (day, clock, due) => {
  expect(usualDue(day, new Date(`2026-06-10T${clock}`))).toBe(due)
})

test('an untouched due time stays the same moment; a changed or emptied one counts', () => {
  // The field would lose the 17 seconds. In Kyiv this is also 03:30 on the night the clocks go
  // back, an hour that comes twice.
  const stored = '2026-10-25T01:30:17.000Z'
  expect(dueFromField(dueToField(stored), stored)).toBe(stored)
  expect(dueFromField('2026-11-02T09:30', stored)).toBe(new Date('2026-11-02T09:30').toISOString())
  expect(dueFromField('', stored)).toBeNull()
  expect(dueFromField('')).toBeNull()
})

test.each([
  [{ id: 7, name: 'Ірина', phone: null }, '15', ['customer', 7, 'Ірина']],
  [{ id: 7, name: null, phone: null }, null, ['customer', 7, '#7']],
  [{ id: null, name: 'Ірина', phone: null }, '15', ['order', '15', '#15 · Ірина']],
  [{ id: null, name: 'Ірина', phone: null }, null, [null, null, 'Ірина']],
])('a task about %o and the order %s is tied as %o', (customer, orderId, link) => {
  // Compares by position, so it relies on taskLinkOf creating type, id and label in this order.
  expect(Object.values(taskLinkOf(customer, orderId))).toEqual(link)
})

test('only an open task offers to call back', () => {
  const description = 'Пропущений дзвінок · +380671112233'
  expect(phoneToCallBack({ description, completed_at: null })).toBe('+380671112233')
  expect(phoneToCallBack({ description, completed_at: NOW.toISOString() })).toBeNull()
})

test('a month is six weeks from a Monday', () => {
  // 1 June 2026 is itself a Monday, so the grid starts there and its 42nd day is 12 July. 1
  // November is a Sunday, so that grid starts six days earlier.
  expect([monthGrid('2026-06')[0], monthGrid('2026-06').at(-1)]).toEqual(['2026-06-01', '2026-07-12'])
  expect(monthGrid('2026-11')[0]).toBe('2026-10-26')
  expect(shiftMonth('2026-01', -1)).toBe('2025-12')
})

test('a mention is completed at the caret, and a space ends it', () => {
  // The label contains $&, which a replacement string in String.replace would expand to the
  // matched text; it must arrive unchanged.
  const team = [{ id: 1, label: 'Олена $& Ко', is_owner: true }]
  expect(suggestedPeople(team, 'хай @ОЛ гляне', 7)).toEqual(team)
  expect(suggestedPeople(team, 'хай @ОЛ гляне', 8)).toEqual([])
  // The caret lands at 17, after the added space and before the exclamation mark.
  expect(completeMention('хай @ОЛ!', 7, 'Олена $& Ко')).toEqual({ text: 'хай @Олена $& Ко !', caret: 17 })
})
