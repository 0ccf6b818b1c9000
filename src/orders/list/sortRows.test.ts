/*
 * Checks the two pure functions behind the table's row order: sorting one page by a column, and
 * keeping rows in place while somebody's hand is on them. Rows are compared by their ids, so each
 * expected list reads as an order.
 */
import { expect, test } from 'vitest'
import type { OrderRecord } from '../order'
import { heldRows, sortOrderRows } from './sortRows'

const rows = [
  { id: 1, net_profit: 20, client_first_name: 'Ірина', date_created: '2024-03-05T10:00:00' },
  { id: 2, net_profit: null, client_first_name: 'Юлія', date_created: '2024-03-05T11:00:00Z' },
  { id: 3, net_profit: -5, client_first_name: 'андрій', date_created: '' },
  { id: 4, net_profit: 20, client_first_name: 'Ґалина', date_created: '2024-03-05T11:30:00+02:00' },
] as OrderRecord[]

test.each([
  ['net_profit', 'asc', [2, 3, 1, 4]],
  ['net_profit', 'desc', [1, 4, 3, 2]],
  ['client_first_name', 'asc', [3, 2, 1, 4]], // by character codes, not by the alphabet
  ['date_created', 'desc', [2, 1, 4, 3]],
] as const)('by %s %s', (key, direction, ids) => {
  // Rows 1 and 4 tie at 20 and stay 1, 4 both ways, so reversing the ascending result would fail.
  // By date, 2, 1, 4 fits 11:00, 10:00 and 09:30 UTC, with row 1's zoneless time read as UTC.
  expect(sortOrderRows(rows, { key, direction }).map(({ id }) => id)).toEqual(ids)
})

test.each([
  ['what has left the list stays', [1, 4], [1, 2, 3, 4]],
  ['also when all have', [], [1, 2, 3, 4]],
  ['what is new above waits', [9, 1, 2, 3, 4], [1, 2, 3, 4]],
  ['what is new below comes', [1, 3, 4, 5, 6], [1, 2, 3, 4, 5, 6]],
  ['what would stand elsewhere by now stays', [4, 1, 2, 3], [1, 2, 3, 4]],
])('rows under a hand: %s', (_, now, ids) => {
  const list = (numbers: number[]) => numbers.map((id) => ({ id }) as OrderRecord)
  // Where the new answer lacks row 2, this packed copy must take its place; where the answer has
  // it, the answer's own row wins.
  const left = [{ id: 2, packed: true } as OrderRecord]
  const rows = list(now)
  const held = heldRows(list([1, 2, 3, 4]), rows, left)
  expect(held.map(({ id }) => id)).toEqual(ids)
  // As it now is.
  expect(held[1]).toBe(rows.find(({ id }) => id === 2) ?? left[0])
})
