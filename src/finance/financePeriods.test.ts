/*
 * Pins the ranges to fixed days, among them a January whose previous month lies in another year,
 * and a key nobody knows.
 */
import { expect, test } from 'vitest'
import { financePeriodRange } from './financePeriods'

test.each([
  ['prev', '2026-03-31', '2026-02-01', '2026-02-28'],
  ['prev', '2026-01-10', '2025-12-01', '2025-12-31'],
  ['quarter', '2026-05-15', '2026-03-01', '2026-05-15'],
  ['year', '2026-05-15', '2026-01-01', '2026-05-15'],
  ['unknown', '2026-05-15', '2026-05-01', '2026-05-15'],
])('%s on %s', (key, today, from, to) => {
  expect(financePeriodRange(key, today)).toEqual([from, to])
})
