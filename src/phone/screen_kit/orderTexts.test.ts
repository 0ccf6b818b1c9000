import { expect, test } from 'vitest'
import { ownNumber } from './orderTexts'

test.each([
  ['a number of the seller', { id: 312, order_id: '299', local_no: 57 }, '№57'],
  ["only the marketplace's", { id: 312, order_id: '299', local_no: null }, '#299'],
  ['the same as the phone shows', { id: 312, order_id: '312', local_no: null }, null],
])('beside its own number the phone names the one of the desk: %s', (_, order, named) => {
  expect(ownNumber(order)).toBe(named)
})
