/*
 * Checks the month-before comparison, the weekly buckets and the margin on small made-up rows,
 * mostly where months differ in length or costs are missing.
 */
import { expect, test } from 'vitest'
import { shiftDay } from '@/core/dayTexts'
import { bucketDays, comparisonPeriod, marginOf, seriesOf, soldMonthBefore } from './series'

const daysFrom = (first: string, length: number) =>
  Array.from({ length }, (_, passed) => ({ day: shiftDay(first, passed), orders: 1, revenue: 100 }))

// The last three days of March all fall back to 28 February. From 1 January, 93 days end on 3
// April and are still compared, while 94 are too many. Counting that starts a day after the
// earlier period begins rules the comparison out.
test.each([
  ['2025-03-29', 3, null, 'r:2025-02-28:2025-02-28'],
  ['2025-01-01', 93, null, 'r:2024-12-01:2025-03-03'],
  ['2025-01-01', 94, null, null],
  ['2025-01-01', 31, '2024-12-01', 'r:2024-12-01:2024-12-31'],
  ['2025-01-01', 31, '2024-12-02', null],
])('from %s, %d days counted since %s are compared with %s', (first, length, since, period) => {
  expect(comparisonPeriod(daysFrom(first, length), since)).toBe(period)
})

// 29, 30 and 31 March also point at 28 February; adding up all 31 days would give 3 100.
test('March is compared with each day of February once', () => {
  const { points } = seriesOf(daysFrom('2025-03-01', 31), daysFrom('2025-02-01', 28), false)
  expect([soldMonthBefore(points, 'revenue'), soldMonthBefore(points, 'orders')]).toEqual([2_800, 28])
})

// 5 March 2025 is a Wednesday, so the first week has five days.
test('weeks begin on Monday, and keep the days that they really have', () => {
  const { points } = seriesOf(daysFrom('2025-03-05', 12), undefined, false)
  expect(bucketDays(points, 'week')).toEqual([
    { day: '2025-03-05', last: '2025-03-09', revenue: 500, orders: 5, profit: null, revenueWithCost: 500 },
    { day: '2025-03-10', last: '2025-03-16', revenue: 700, orders: 7, profit: null, revenueWithCost: 700 },
  ])
})

// 200 on the 500 with a cost is 40%. The second day has no such revenue, hence null, and adds
// nothing to the week.
test('a margin rests on the goods whose cost is known, in a week as on its days', () => {
  const rows = [
    { day: '2025-03-04', orders: 2, revenue: 1_000, profit: 200, revenue_without_cogs: 500 },
    { day: '2025-03-05', orders: 1, revenue: 300, profit: null, revenue_without_cogs: 300 },
  ]
  const { points } = seriesOf(rows, undefined, false)
  expect([...points, ...bucketDays(points, 'week')].map(marginOf)).toEqual([40, null, 40])
})
