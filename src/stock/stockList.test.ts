import { expect, test } from 'vitest'
import { entryLabel, isListedEntry } from './ledger'
import { holdRows, noteSavedQty, releaseRows, rowsInPlace } from './rowPlaces'
import { type MarketplaceCardRecord, type MasterStockRecord, ownQty, type StockLedgerEntry } from './stock'
import { batchOutcome, hiddenText, lacksManyCosts, pageSums, placeFilters, priceRange } from './stockList'

test.each([
  ['all', '', 'all', 0],
  ['dead', '', 'dead', 1],
  ['dead', 'Чохли', 'dead', 2],
  ['no_discount', '', 'all', 0],
  ['disc_ending', '', 'all', 0],
])('with the filter %s and the category "%s" the row begins with %s', (filter, category, first, badge) => {
  const placed = placeFilters({}, { filter, category })
  expect([placed.main[0]?.key, placed.badge]).toEqual([first, badge])
  expect(placed.main.some(({ key }) => key === 'no_discount')).toBe(filter === 'no_discount')
})

test.each([
  [10, 20, true],
  [10, 21, false],
  [9, 9, false],
])('%i of %i rows without a cost: hint %s', (no_cost_any, all, isShown) =>
  expect(lacksManyCosts({ no_cost_any, all })).toBe(isShown),
)

test.each([
  [{}, ''],
  [{ hideZero: true }, 'приховано 4'],
  [{ hideBlocked: true, filter: 'dead' }, 'приховано 1'],
  // These pass over the switches, or count rows of their own.
  [{ hideZero: true, search: 'лампа' }, ''],
  [{ hideZero: true, category: 'Одяг' }, ''],
])('a list with %j says "%s"', (asked, text) => {
  const query = { filter: 'all', search: '', category: '', hideZero: false, hideBlocked: false, ...asked }
  expect(hiddenText({ counts: { all: 10, dead: 7 }, total: 6 }, query)).toBe(text)
})

test('rows that are changed one after another keep their places until another order is asked for', () => {
  const rows = (...all: [sku: string, qty: number][]) => all.map(([sku, qty]) => ({ sku, qty }) as MasterStockRecord)
  const sorted = rows(['B', 3], ['A', 2], ['C', 1])
  holdRows()
  expect(rowsInPlace(rows(['A', 4], ['B', 3]), sorted)).toEqual(rows(['A', 2], ['B', 3], ['C', 1]))
  // One that has left the list for its new quantity still shows it.
  noteSavedQty('D', 25)
  expect(rowsInPlace(rows(['D', 0], ['B', 3]), sorted)[0]).toEqual({ sku: 'D', qty: 25 })
  // Of another one nobody knows how many there are now, though a price list still tells its supplier's five.
  const left = { sku: 'E', qty: 5, own_qty: 0 } as MasterStockRecord
  expect(rowsInPlace([left], sorted).slice(0, 1).map(ownQty)).toEqual([null])
  releaseRows()
  expect(rowsInPlace(rows(['A', 4], ['B', 3]), sorted)).toBe(sorted)
})

test('oversold rows take nothing off the sums, and hidden costs are no zero', () => {
  const rows = [
    { qty: 4, stock_value: 10.6 },
    { qty: -2, stock_value: -5 },
  ] as MasterStockRecord[]
  expect(pageSums(rows)).toEqual({ qty: 4, value: 11 })
  expect(pageSums([{ qty: 4 } as MasterStockRecord]).value).toBeNull()
})

test.each([
  [[null], 'Ціна'],
  [[199.6, 200.2], '200\u00a0грн'],
  [[300, null, 250], '250–300\u00a0грн'],
])('the prices %j read %s', (prices, text) =>
  expect(priceRange(prices.map((price) => ({ price }) as MarketplaceCardRecord))).toBe(text),
)

test.each([
  [{ source: 'order_canceled', had_ttn: false }, 'Скасовано до відправки', true],
  [{ source: 'order_canceled', had_ttn: true }, 'Повернення посилки', true],
  [{ source: 'order_canceled' }, 'Повернення', true],
  [{ source: 'manual_topup', note: '-1 коригування' }, 'Ручна корекція', true],
  [{ source: 'manual_topup', note: 'Нова партія' }, 'Ручна корекція', false],
  [{ source: 'something_new' }, 'Зміна залишку', true],
  [{ source: 'BAS' }, 'BAS', true],
])('the movement %j is called %s', (some, label, isListed) => {
  const entry = some as StockLedgerEntry
  expect([entryLabel(entry).label, isListedEntry(entry)]).toEqual([label, isListed])
})

test.each([
  [{ delta: 5, new_qty: 12 }, 'A-1: партія +5 → 12 шт'],
  [{ cost_price: 80 }, 'A-1: собівартість 80 грн в усіх партіях; уже продане лишається з попередньою'],
  [{}, 'A-1: партію збережено'],
])('a batch whose write answered %j is told of as "%s"', (answer, msg) =>
  expect(batchOutcome({ sku: 'A-1', ...answer })).toEqual({
    ok: true,
    msg: expect.stringMatching(msg.replace(/[+]/g, '\\+').replace(/ /g, '\\s')),
  }),
)
