/*
 * Checks `sortedBy` on Ukrainian letters, on digits compared as numbers ('A-9' before 'A-10'), and
 * on null, which stays last in both directions.
 */
import { expect, test } from 'vitest'
import { type SortValue, sortedBy } from './sorting'

test.each<[SortValue[], 'asc' | 'desc', SortValue[]]>([
  [['Їжак', 'Ґудзик', 'яблуко', 'Гілка', 'Ірис'], 'asc', ['Гілка', 'Ґудзик', 'Ірис', 'Їжак', 'яблуко']],
  [['A-10', 'A-9'], 'asc', ['A-9', 'A-10']],
  [[0, null, -2.5, 7], 'asc', [-2.5, 0, 7, null]],
  [[0, null, -2.5, 7], 'desc', [7, 0, -2.5, null]],
])('%j sorted %s', (values, direction, expected) =>
  expect(sortedBy(values, (value) => value, direction)).toEqual(expected),
)
