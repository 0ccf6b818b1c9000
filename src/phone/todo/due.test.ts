/*
 * Checks the labels of due days and the time that is saved for a day, under a fixed clock.
 */
import { expect, test, vi } from 'vitest'
import { dueDay, dueToSave, taskDueLabel } from './due'

// Ten months later the same days would be shown with their year.
vi.setSystemTime(new Date('2026-03-29T10:15'))

// A bare day is not overdue until it has passed, while 10:00 today already is at 10:15.
test.each([
  ['2026-03-28', { label: '1д тому', overdue: true }],
  ['2026-03-29', { label: 'сьогодні', overdue: false }],
  ['2026-03-30', { label: 'завтра', overdue: false }],
  ['2026-03-31', { label: '31.03', overdue: false }],
  [new Date('2026-03-29T10:00').toISOString(), { label: 'сьогодні 10:00', overdue: true }],
  [new Date('2026-03-30T10:00').toISOString(), { label: 'завтра 10:00', overdue: false }],
  [null, null],
])('a task due %s', (due, label) => expect(taskDueLabel(due, '2026-03-29')).toEqual(label))

test('an untouched day keeps the hour of the reminder, another one is due at nine by the own clock', () => {
  const stored = '2026-03-29T22:30:00'
  // Built from local time, so the test holds in any time zone.
  const nine = new Date('2026-04-05T09:00').toISOString()
  expect([dueDay(stored), '2026-04-05', ''].map((day) => dueToSave(day, stored))).toEqual([stored, nine, null])
})
