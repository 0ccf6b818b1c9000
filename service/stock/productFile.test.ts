import { expect, test } from 'vitest'
import { readSheetOf, readTable, workbookBytes } from '../core/tables'
import { splitTable } from './columns'
import { readProducts } from './productFile'
import { PRODUCT_TITLES } from './titles'

test.each([
  [
    'cells that are merged over the sizes',
    'Артикул;Назва;Колір;Розмір;К-сть;Ціна\nA-1;Халат;чорний;S;3;890\n;;;M;4;\n;;білий;S;1;900\nA-2;Шарф;;;7;300',
    ['A-1-chornyi-S 3 890', 'A-1-chornyi-M 4 890', 'A-1-bilyi-S 1 900', 'A-2 7 300'],
  ],
  [
    'a name that is merged over articles',
    'Артикул;Назва;Розмір;К-сть;Ціна\nA-S;Піжама;S;3;890\nA-M;;M;4;900',
    ['A-S 3 890', 'A-M 4 900'],
  ],
  [
    'a column for each size',
    'Артикул;Назва;Ціна;S;М;Разом\nA-1;Худі;900;3;;3\nA-2;Шарф;300;;;\nРазом;;;3;0;3\n;;;3;0;3',
    ['A-1-S 3 900', 'A-1-M 0 900', 'A-2 null 300'],
  ],
  [
    'a column for each warehouse',
    'Артикул;Назва;Ціна;Залишок Київ;Залишок Одеса\nA-1;Миска;100;3;4\nA-2;Таця;200;;',
    ['A-1 7 100', 'A-2 null 200'],
  ],
  [
    'the totals of an invoice',
    'Код;Товар;К-сть;Ціна без ПДВ\nA-1;Чашка;2;50\n;;Разом без ПДВ:;100\n;;ПДВ 20%:;20\n;;Всього з ПДВ:;120',
    ['A-1 2 50'],
  ],
  [
    'what was counted and what should be there',
    'Артикул;Назва;Залишок облік;Залишок факт\nA-1;Миска;3;3',
    ['A-1 3 null'],
  ],
  ['what each marketplace offers', 'Артикул;Назва;Залишок Prom;Залишок Розетка\nA-1;Миска;3;3', ['A-1 3 null']],
  [
    'two columns that are no warehouses',
    'Артикул;Назва;Склад тканини;Склад підкладки\nA-1;Плащ;льон;шовк',
    ['A-1 null null'],
  ],
  ['what a formula has not found', 'Артикул;Назва;Ціна\n#Н/Д;Чашка;90\n#Н/Д;Таця;50\nA-1;Ніж;#REF!', ['A-1 null null']],
  ['a second line of titles', 'Артикул;Назва;Ціна;;К-сть\n;;USD;грн;\nA-1;Насос;10;450;3', ['A-1 3 450']],
  [
    'pages that repeat the titles',
    'Артикул;Назва;Ціна\nA-1;Ніж;90\nАртикул;Назва;Ціна\nA-2;Таця;50',
    ['A-1 null 90', 'A-2 null 50'],
  ],
  [
    'who signs below the table',
    'Артикул;Назва;К-сть;Ціна\nA-1;Ніж;3;90\nРазом;;3;\nСклав:;Іваненко О. П.;;\nДиректор ________;;(підпис);\nДата:;31.12.2026',
    ['A-1 3 90'],
  ],
  [
    'a second table with other columns',
    'Артикул;Назва;Ціна\nA-1;Ніж;90\n\nПосуд\nНазва;Залишок;Код товару;Роздрібна ціна\nТаця;4;A-2;50\nМиска;5;A-3;60\nАртикул;Назва;Ціна\nA-4;Чашка;70',
    ['A-1 null 90', 'A-2 4 50', 'A-3 5 60', 'A-4 null 70'],
  ],
  [
    'a title with commas',
    'Прайс від 10.12, курс 42,10\n\nКод;Товар;Ціна, грн;К-сть\nA-1;Кабель;2,5;10',
    ['A-1 10 2.5'],
  ],
  [
    'commas around semicolons',
    'sku,name,price\nA-1,Чашка; біла,90\nA-2,Чашка; синя,95',
    ['A-1 null 90', 'A-2 null 95'],
  ],
])('%s', async (_what, text, goods) => {
  const table = splitTable(await readTable({ bytes: Buffer.from(text) }), PRODUCT_TITLES)
  const { products } = readProducts(table, table.columns, false)
  expect(products.map(({ sku, qty, price }) => `${sku} ${qty} ${price}`)).toEqual(goods)
})

test('a workbook with a sheet for each kind of goods tells which ones it leaves out', async () => {
  const sheet = (name: string, sku?: string) => ({
    name,
    columns: ['Артикул', 'Назва'].map((title) => ({ title: sku ? title : '' })),
    rows: sku ? [[sku, 'Чашка']] : [],
  })
  const bytes = await workbookBytes([sheet('Посуд', 'A-1'), sheet('Текстиль', 'B-1'), sheet('Аркуш3')])
  expect(await readSheetOf({ bytes })).toEqual({
    rows: [
      ['Артикул', 'Назва'],
      ['A-1', 'Чашка'],
    ],
    otherSheets: ['Текстиль'],
  })
})
