/*
 * Checks that the account's own label comes first, then the built-in one, and that an unknown key
 * is shown as it is.
 */
import { expect, test } from 'vitest'
import { categoryLabel } from './expense'

test.each([
  ['rent', [{ key: 'rent', label: 'Офіс' }], 'Офіс'],
  ['rent', [], 'Оренда'],
  ['rent', [{ key: 'salary', label: 'Зарплата' }], 'Оренда'],
  ['fuel', [], 'fuel'],
])('the category %s beside %j is called %s', (key, ofAccount, label) =>
  expect(categoryLabel(key, ofAccount)).toBe(label),
)
