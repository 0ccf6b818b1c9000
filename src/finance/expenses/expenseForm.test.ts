import { expect, test } from 'vitest'
import { changesPast, formOf, valueText } from './expenseForm'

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

const RENT = { ...formOf(), amount: 10_000, date: '2026-01-05', recurring: true, end_date: null, shop_id: null }
test.each([
  ['a dearer rent changes the past', {}, '12 000', true],
  ['the same sum changes nothing', {}, '10 000,00', false],
  ['a half-typed sum says nothing yet', {}, '', false],
  ['an expense of this month has no past', { date: '2026-03-01' }, '12000', false],
  ['an ended one is all past, and corrected knowingly', { end_date: '2026-02-28' }, '12000', false],
  ['a single one has its own sum', { recurring: false }, '12000', false],
])('%s', (_, stored, amount, isTold) =>
  expect(changesPast({ ...RENT, ...stored }, { amount }, '2026-03-10')).toBe(isTold),
)
