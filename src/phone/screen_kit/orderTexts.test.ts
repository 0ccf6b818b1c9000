/*
 * Runs one order per row through both functions: `ownNumber` gives null where the label is just
 * `#` and the id, and `allNumbers` drops an `order_id` equal to the id.
 */
import { expect, test } from 'vitest'
import { allNumbers, ownNumber } from './orderTexts'

test.each([
  ['a number of the seller', { id: 312, order_id: '299', local_no: 57 }, '№57', '№57 · №312 · #299'],
  ["only the marketplace's", { id: 312, order_id: '299', local_no: null }, '#299', '№312 · #299'],
  ['the same as the phone shows', { id: 312, order_id: '312', local_no: null }, null, '№312'],
])('beside its own number the phone names the one of the desk, and its card all: %s', (_, order, named, all) => {
  expect(ownNumber(order)).toBe(named)
  expect(allNumbers(order)).toBe(all)
})
