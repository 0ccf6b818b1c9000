import { expect, test } from 'vitest'
import { dayStart, isWithin, kyivDay, kyivHour, spanOf } from './days'

test('days begin at midnight in Kyiv, in winter and in summer', () => {
  expect(dayStart('2026-12-26')).toBe('2026-12-25T22:00:00.000Z')
  expect(dayStart('2026-07-01')).toBe('2026-06-30T21:00:00.000Z')
  expect(dayStart('2026-03-29')).toBe('2026-03-28T22:00:00.000Z')
  expect(dayStart('2026-03-30')).toBe('2026-03-29T21:00:00.000Z')
  expect(dayStart('2026-10-25')).toBe('2026-10-24T21:00:00.000Z')
  expect(kyivDay('2026-12-25T22:30:00.000Z')).toBe('2026-12-26')
})

test.each([
  ['2027-03-28', 2, '2027-03-28T00:00:00.000Z'],
  ['2027-03-28', 9, '2027-03-28T06:00:00.000Z'],
  ['2027-03-28', 23, '2027-03-28T20:00:00.000Z'],
  ['2027-10-31', 2, '2027-10-30T23:00:00.000Z'],
  ['2027-10-31', 23, '2027-10-31T21:00:00.000Z'],
])('on %s, when the clock changes, %i:00 in Kyiv is %s', (day, hour, time) => expect(kyivHour(day, hour)).toBe(time))

test.each([
  [undefined, '1', '2026-12-25T22:00:00.000Z', true],
  [undefined, '1', '2026-12-25T21:59:59.000Z', false],
  ['7d', undefined, '2026-12-20T00:00:00.000Z', true],
  ['7d', undefined, '2026-12-19T12:00:00.000Z', false],
  ['all', '30', '2020-01-01T00:00:00.000Z', true],
  ['r:2026-12-01:2026-12-02', '30', '2026-12-02T21:30:00.000Z', true],
  ['r:2026-12-01:2026-12-02', '30', '2026-12-02T22:00:00.000Z', false],
])('period %s, days %s: %s is in it: %s', (period, days, time, isIn) =>
  expect(isWithin(time, spanOf(period, days, new Date('2026-12-26T10:00:00Z')))).toBe(isIn),
)
