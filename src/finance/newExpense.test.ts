/*
 * Checks that the warning about costs counted already appears only where there is a sum.
 */
import { expect, test } from 'vitest'
import { expenseNote } from './newExpense'

const made = { labor_cost: 5300, overhead_cost: 0 }

test.each([
  ['salary', 'вже є 5 300 ₴ праці'],
  ['rent', undefined],
  ['other', undefined],
])('whoever types «%s» learns what the cost of made goods holds already', (category, told) => {
  // Any kind of space in the formatted sum becomes a plain one.
  const note = expenseNote(category, {}, made)?.replace(/\s/g, ' ')
  expect(note).toEqual(told && expect.stringContaining(told))
})
