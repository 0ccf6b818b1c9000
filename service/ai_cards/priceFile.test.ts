import { expect, test } from 'vitest'
import { readPriceFile } from './priceFile'

test('goods whose articles Excel has cut short to the same text all get a card', () => {
  const rows = ['Чашка', 'Блюдце'].map((name) => ['4,82E+12', name, '120'])
  const pricing = { markup_pct: 0, round_mode: 'none', use_rrp: false, mapping: '' } as const
  const { items } = readPriceFile([['Артикул', 'Назва', 'Ціна'], ...rows], pricing)
  expect(items.map(({ name }) => name)).toEqual(['Чашка', 'Блюдце'])
})
