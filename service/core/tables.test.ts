import { unzipSync, zipSync } from 'fflate'
import { expect, test } from 'vitest'
import { readTable, workbookBytes } from './tables'

/** "Ціна" as Excel saves it on a Ukrainian Windows. */
const PRICE_IN_1251 = Buffer.from([0xd6, 0xb3, 0xed, 0xe0])

test.each([
  ['commas', Buffer.from('SKU,Ціна\n007,"1200,5"')],
  ['semicolons and a mark', Buffer.from('\uFEFFSKU;Ціна\r\n007; 1200,5\r\n')],
  ['Windows-1251', Buffer.concat([Buffer.from('SKU;'), PRICE_IN_1251, Buffer.from('\n007;1200,5')])],
  ['a title above its columns', Buffer.from('Залишки, 28.12.2026\nSKU;Ціна\n007;1200,5')],
])('reads a CSV file with %s', async (_name, bytes) => {
  expect((await readTable({ bytes })).slice(-2)).toEqual([
    ['SKU', 'Ціна'],
    ['007', '1200,5'],
  ])
})

test('reads the workbook that it writes, where a text never becomes a formula', async () => {
  const columns = [{ title: 'SKU' }, { title: 'Ціна', format: '#,##0.00' }]
  const rows = [
    ['007', 1200.5],
    ['=1+1', null],
  ]
  expect(await readTable({ bytes: await workbookBytes([{ name: 'Склад: усе', columns, rows }]) })).toEqual([
    ['SKU', 'Ціна'],
    ['007', '1200.5'],
    ['=1+1', ''],
  ])
})

test('reads a workbook of 1C, whose texts have another name than it says', async () => {
  const bytes = await workbookBytes([{ name: 'TDSheet', columns: [{ title: 'Артикул' }], rows: [['007']] }])
  const files = Object.entries(unzipSync(bytes)).map(([name, file]) => [name.replace('shared', 'Shared'), file])
  expect(await readTable({ bytes: Buffer.from(zipSync(Object.fromEntries(files))) })).toEqual([['Артикул'], ['007']])
})

test('reads the one table of a workbook that begins with a sheet of words', async () => {
  const terms = { name: 'Умови', columns: [{ title: 'ТОВ «Лис»' }], rows: [['Відправка щодня']] }
  const prices = { name: 'Прайс', columns: [{ title: 'Артикул' }, { title: 'Ціна' }], rows: [['007', 5]] }
  const rows = await readTable({ bytes: await workbookBytes([terms, prices]) })
  expect(rows).toEqual([
    ['Артикул', 'Ціна'],
    ['007', '5'],
  ])
})

test.each(['PK broken', '\x89PNG\0\0'])('refuses what is no table (%#)', async (text) => {
  await expect(readTable({ bytes: Buffer.from(text, 'latin1') })).rejects.toMatchObject({ status: 400 })
})
