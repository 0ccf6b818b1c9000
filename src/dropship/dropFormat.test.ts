/*
 * Checks the spacing of sums and card numbers: null counts as 0, while undefined is no number and
 * gives nothing.
 */
import { expect, test } from 'vitest'
import { formatDropMoney, groupBy4 } from './dropFormat'

test.each([
  [1250, '1 250'],
  [1250.5, '1 250,50'],
  [-1250, '-1 250'],
  [null, '0'],
  [undefined, ''],
])('the sum %s', (sum, shown) => expect(formatDropMoney(sum)).toBe(shown))

test.each([
  ['12345678', '1234 5678'],
  ['12 345 67890', '1234 5678 90'],
])('%s in fours', (typed, shown) => expect(groupBy4(typed)).toBe(shown))
