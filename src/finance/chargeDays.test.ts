/*
 * Checks that an expense is listed in the right periods, and that the period worked out for an
 * expense does list it. The first table asks isListed alone, with today fixed at 27 December 2026.
 * The second passes the result of wideDays back to isListed, so the two functions have to agree.
 */
import { expect, test } from 'vitest'
import { isListed, wideDays } from './chargeDays'

const november = { from: '2026-11-01', to: '2026-11-30' }
const december = { from: '2026-12-01', to: '2026-12-27' }

// A monthly expense from 2026-02-10 is charged on 2026-12-10, which is over by the 27th, so
// December has it. With the 28th as its day the charge is still ahead, and its own date isn't, so
// December doesn't.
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

const TODAY = '2027-01-08'
test.each([
  ['a monthly one from an earlier year', { date: '2024-09-05', recurring: true }, '2026-12-01'],
  ['one that is charged since the new year alone', { date: '2024-09-05', recurring: true }, '2027-01-01'],
  ['one that goes on for longer than a period may be', { date: '2003-02-28', recurring: true }, '2026-12-01'],
  ['one that has ended', { date: '2024-09-05', recurring: true, end_date: '2026-12-31' }, '2026-12-01'],
  ['one that is entered ahead', { date: '2028-03-01', recurring: true }, '2026-12-01'],
  ['a single one of years ago', { date: '2003-02-28', recurring: false }, ''],
])('the list that is asked for an expense has %s, where reports begin on %s', (_what, known, since) => {
  const expense = { end_date: null, ...known }
  const [from, to] = wideDays(expense, TODAY)
  // The later of the two starts counts. ISO dates sort as text, and an empty start sorts before
  // them, so wideDays' own start is kept.
  expect(isListed(expense, { from: [since, from].sort().at(-1) ?? '', to }, TODAY)).toBe(true)
  // For the monthly one of 2003 the period is 2010-01-01 to 2028-12-31: 19 calendar years, which
  // stays under this bound.
  expect(Date.parse(to) - Date.parse(from)).toBeLessThan(20 * 366 * 86_400_000)
})
