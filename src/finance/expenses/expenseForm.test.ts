import { expect, test } from 'vitest'
import { valueText } from './expenseForm'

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
