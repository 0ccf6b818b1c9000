/*
 * Runs small tables through readPriceFile and checks the items that come out. The cases cover rows
 * that share an article, the currency of a sum, and the column titles by which suppliers' files
 * are understood. Markup is 0 and rounding is off throughout, so the sums show what was read and
 * converted.
 */
import { expect, test } from 'vitest'
import { readPriceFile } from './priceFile'

test('goods whose articles Excel has cut short to the same text all get a card', () => {
  // Both rows carry the same article text. Used as the key just as it stands, it would make the
  // second row a duplicate of the first.
  const rows = ['Чашка', 'Блюдце'].map((name) => ['4,82E+12', name, '120'])
  const pricing = { markup_pct: 0, round_mode: 'none', use_rrp: false, mapping: '' } as const
  const { items } = readPriceFile([['Артикул', 'Назва', 'Ціна'], ...rows], pricing)
  expect(items.map(({ name }) => name)).toEqual(['Чашка', 'Блюдце'])
})

test('sizes that share an article get a card each, with its own article, pieces and name', () => {
  // Splitting "S|4" fills two cells, the size and the quantity, so each row has the five columns
  // of the header.
  const rows = ['S|4', 'M|7', 'L|2'].map((size) => ['KURT-1', 'Куртка', ...size.split('|'), '900'])
  const pricing = { markup_pct: 0, round_mode: 'none', use_rrp: false, mapping: '' } as const
  const { items, preview } = readPriceFile([['Артикул', 'Назва', 'Розмір', 'Кількість', 'Ціна'], ...rows], pricing)
  expect(items.map(({ sku, name, qty }) => [sku, name, qty])).toEqual([
    ['KURT-1-S', 'Куртка, S', 4],
    ['KURT-1-M', 'Куртка, M', 7],
    ['KURT-1-L', 'Куртка, L', 2],
  ])
  // The articles were told apart before duplicates were looked for, so none is counted.
  expect(preview.stats.dupes).toBe(0)
})

test('a column that names hryvnias in its title is in them, whatever currency a line names for its other sums', () => {
  const table = [
    ['Назва', 'Ціна', 'РРЦ, грн', 'Валюта'],
    ['Чашка', '10', '599', 'USD'],
  ]
  // The line's USD applies to the plain price column, 10 × 41.5 = 415, while 599 stays as it is
  // because its own title names the currency.
  const { items } = readPriceFile(table, { markup_pct: 0, round_mode: 'none', use_rrp: true, mapping: '' })
  expect(items).toMatchObject([{ price: 415, sale_price: 599 }])
})

test.each([
  ['$12.50', '', 518.75],
  ['12,5 USD', 'грн', 518.75],
  ['€10', '', 452],
  ['10', '$', 415],
  ['10', 'дол.', 415],
  ['10', 'у.о.', 415],
  ['10 уе', '', 415],
  ['USD 10', '', 415],
  ['10', 'грн', 10],
  ['10', 'PLN', 106],
])('a price of %s with the currency "%s" beside it is %d hryvnias', (price, currency, hryvnias) => {
  const table = [
    ['Назва', 'Ціна', 'Валюта'],
    ['Чашка', price, currency],
  ]
  // The item's price is the supplier's sum before markup, so this tests the conversion alone: 12.5
  // × 41.5 = 518.75. A currency written in the price cell beats the column beside it, as "12,5
  // USD" next to "грн" shows.
  const { items } = readPriceFile(table, { markup_pct: 0, round_mode: 'none', use_rrp: true, mapping: '' })
  expect(items).toMatchObject([{ price: hryvnias }])
})

test.each([
  ['Код товару', 'Наименование', 'Цена закупка', 'Цена розница', 'Остаток'],
  ['SKU', 'Title', 'Wholesale price', 'Retail price', 'Stock'],
  ['SKU', 'Name', 'Price', 'RRP', 'Qty'],
  ['Артикул', 'Назва', 'Ціна дилерська', 'Рекомендована ціна', 'Залишок'],
  ['Арт.', 'Товар', 'Вартість за од.', 'РРЦ', 'К-ть'],
])("a supplier's columns are known: %s, %s, %s, %s, %s", (...header) => {
  // The second row holds only a section heading and must not become an item. "> 10" in the stock
  // column counts as 10 pieces.
  const table = [header, ['', 'ПОСУД', '', '', ''], ['A-1', 'Чашка', '55', '120', '> 10']]
  const { items } = readPriceFile(table, { markup_pct: 0, round_mode: 'none', use_rrp: true, mapping: '' })
  expect(items).toMatchObject([{ sku: 'A-1', name: 'Чашка', price: 55, sale_price: 120, qty: 10 }])
})
