import { expect, test } from 'vitest'
import { isListed } from './chargeDays'

const november = { from: '2026-11-01', to: '2026-11-30' }
const december = { from: '2026-12-01', to: '2026-12-27' }

test.each([
  ['today’s, in this month', { date: '2026-12-27' }, december, true],
  ['today’s, in the last month', { date: '2026-12-27' }, november, false],
  ['an earlier one', { date: '2026-11-30' }, december, false],
  ['one that is still ahead', { date: '2027-01-05' }, december, true],
  ['a monthly one', { date: '2026-02-10', recurring: true }, december, true],
  ['a monthly one whose day is still to come', { date: '2026-02-28', recurring: true }, december, false],
  ['a monthly one that has ended', { date: '2026-02-10', recurring: true, end_date: '2026-11-10' }, december, false],
] as const)('%s is listed: %j', (_what, expense, range, listed) =>
  expect(isListed({ recurring: false, end_date: null, ...expense }, range, '2026-12-27')).toBe(listed),
)
