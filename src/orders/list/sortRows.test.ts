import { expect, test } from 'vitest'
import type { OrderRecord } from '../order'
import { sortOrderRows, withStaying } from './sortRows'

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
  expect(sortOrderRows(rows, { key, direction }).map(({ id }) => id)).toEqual(ids)
})

test.each([
  ['the first, though a new one has come', [9, 2, 3, 4], [1], [9, 1, 2, 3, 4]],
  ['some in a row', [1, 4], [2, 3], [1, 2, 3, 4]],
  ['the last', [1, 2, 3], [4], [1, 2, 3, 4]],
])('packed orders keep their places: %s', (_, now, packed, ids) => {
  const list = (numbers: number[]) => numbers.map((id) => ({ id }) as OrderRecord)
  const shown = withStaying(list(now), list([1, 2, 3, 4]), ({ id }) => packed.includes(id))
  expect(shown.map(({ id }) => id)).toEqual(ids)
})
