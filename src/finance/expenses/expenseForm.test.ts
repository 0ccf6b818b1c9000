/*
 * Checks how field values read as text, and when an edit counts as changing months that are over.
 * The second table starts from one monthly rent, varies the stored or the typed side, and takes 10
 * March 2026 as today, so the past ends on 28 February.
 */
import { expect, test } from 'vitest'
import type { ExpenseFields } from '../expense'
import { changesPast, type ExpenseForm, formOf, valueText } from './expenseForm'

test.each([
  ['category', 'rent', 'Офіс'],
  ['shop_id', '2', 'ФОП Бондар'],
  ['shop_id', '', 'Усі ФОПи'],
  ['marketplace', 'prom', 'Prom'],
  ['marketplace', '', 'усі майданчики'],
  ['end_date', '2026-03-05', '05.03.2026'],
  ['end_date', '', undefined],
  ['amount', '100', undefined],
] as const)('%s %j reads as %j where two people have changed it', (field, value, text) =>
  expect(valueText(field, value, [{ key: 'rent', label: 'Офіс' }], [{ id: 2, name: 'ФОП Бондар' }])).toBe(text),
)

/**
 * Charged on 5 January and 5 February before March begins, so the past comes to 20 000, the figure
 * the edits below are measured against.
 */
const RENT = {
  category: 'rent',
  amount: 10_000,
  date: '2026-01-05',
  comment: '',
  recurring: true,
  end_date: null,
  shop_id: null,
  marketplace: null,
}
// A sum of 12 000 makes the past 24 000. Switched off, only 5 January is left, 10 000. Beginning
// on 1 March leaves nothing in the past. All three differ from 20 000, whereas a new end date
// isn't counted.
test.each<[string, Partial<ExpenseFields>, Partial<ExpenseForm>, boolean]>([
  ['a dearer rent changes the past', {}, { amount: '12 000' }, true],
  ['so does one that is switched off', {}, { recurring: false }, true],
  ['so does one that begins later', {}, { date: '2026-03-01' }, true],
  ['an end leaves it alone', {}, { end_date: '2026-03-31' }, false],
  ['the same sum leaves it alone', {}, { amount: '10 000,00' }, false],
  ['a sum that is not typed yet says nothing', {}, { amount: '' }, false],
  ['an expense of this month has no past', { date: '2026-03-01' }, { amount: '12000' }, false],
  ['an ended one is all past, and corrected knowingly', { end_date: '2026-02-28' }, { amount: '12000' }, false],
  ['a single one has its own sum', { recurring: false }, { amount: '12000' }, false],
])('%s', (_, stored, typed, isTold) => {
  const expense = { ...RENT, ...stored }
  // The typed fields are laid over the form of the stored expense, as texts, so the amounts also
  // pass through parseAmount.
  expect(changesPast(expense, { ...formOf(expense), ...typed }, '2026-03-10')).toBe(isTold)
})
