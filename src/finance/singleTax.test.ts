/*
 * Checks when an income so far warns of exceeding the yearly limit.
 */
import { expect, test } from 'vitest'
import { riskyAverage } from './singleTax'

const shop = { id: 1, name: '', group: 1 as const, limit: 1_000_000, pct: 0, left: 0, over: false, months: [] }

// 500 000 in six months heads for exactly 1 000 000, which is still within the limit.
test.each([
  [600_000, 2026, 100_000],
  [500_000, 2026, null],
  [600_000, 2025, null],
])('an income of %d for %d, seen in June 2026, warns of %s a month', (income, year, average) => {
  expect(riskyAverage({ ...shop, income }, year, '2026-06-10')).toBe(average)
})
