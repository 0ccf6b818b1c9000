/*
 * Checks which row comes first for a query, including words given in another order than the
 * label's and a number that only the order search takes.
 */
import { expect, test } from 'vitest'
import { paletteRows } from './rows'

test.each([
  ['пром замов', 'Замовлення · Prom'],
  ['розетка замовлення', 'Замовлення · Rozetka'],
  ['аналітика розетка', 'Аналітика товарів · Rozetka'],
  ['12345', 'Шукати в замовленнях: «12345»'],
])('"%s" leads to %s', (query, label) => {
  const sources = { mayOpen: () => true, hasPhone: false, features: [], guideSectionOf: () => '' }
  expect(paletteRows(query, sources)[0]?.label).toBe(label)
})
