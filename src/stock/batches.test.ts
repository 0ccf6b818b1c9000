import { expect, test } from 'vitest'
import { type BatchForm, batchTotals, inHistoryOrder, readBatchForm, readSeedRows } from './batches'
import { expiryBadge } from './expiry'
import type { BatchRecord } from './stock'

const TRACKED = { track_expiry: true, shelf_life_days: null, expiry_alert_days: null }
const UNTRACKED = { ...TRACKED, track_expiry: false }
const dated = (qty: string, date = '2027-03-01') => ({ qty, date, lot: '' })
const form = (some: Partial<BatchForm>): BatchForm => ({
  qty: '',
  cost: '',
  currency: 'UAH',
  note: '',
  dateMode: 'expires_at',
  dates: [dated('')],
  ...some,
})

test.each([
  [{}, 'Введи кількість або собівартість'],
  [{ qty: '5' }, 'Для надходження потрібна собівартість'],
  [{ cost: '350,5' }, { cost: 350.5 }],
  [{ cost: '12.50', currency: 'USD' }, { cost: 515.4313 }],
  [{ cost: '0,015' }, { cost: 0.015 }],
  [{ cost: '350', note: 'Гончар' }, expect.stringContaining('Введи кількість')],
  [{ qty: '-3', cost: '9' }, { batch: expect.objectContaining({ qty: -3, cost_price: null, expiry_rows: null }) }],
  [
    { qty: '2', cost: '12,5', currency: 'USD' },
    { batch: expect.objectContaining({ cost_price: 12.5, exchange_rate: 41.2345 }) },
  ],
] as const)('the form %j is read as %j', (some, read) =>
  expect(readBatchForm(form(some), UNTRACKED, 41.2345)).toEqual(read),
)

test('whoever sees no costs brings in goods without one', () =>
  expect(readBatchForm(form({ qty: '5' }), UNTRACKED, undefined, false)).toMatchObject({ batch: { cost_price: null } }))

test.each([
  [[100, null], 100],
  [[100, 200], 150],
  [[null, null], null],
  [[undefined], null],
  [[], null],
])('batches of two pieces that cost %j each: on average %j', (costs, average) => {
  const batches = costs.map((unit_cost) => ({ unit_cost, qty_remaining: 2 }) as BatchRecord)
  expect(batchTotals(batches)).toMatchObject({ units: 2 * costs.length, average })
})

test('dollars are never saved as hryvnias while the rate is unknown', () =>
  expect(readBatchForm(form({ cost: '12', currency: 'USD' }), UNTRACKED)).toMatch('Курс НБУ'))

test('pieces wait until it is known whether they need a date', () =>
  expect(readBatchForm(form({ qty: '5', cost: '12' }), undefined)).toMatch('термін придатності'))

test.each([
  [{ dates: [dated('', '')] }, 'Вкажіть, до якої дати придатний товар'],
  [{ dateMode: 'manufactured_at' }, 'Для «Виготовлено» вкажіть типовий термін придатності вище'],
  [{ dates: [dated('5'), dated('2')] }, 'Сума по датах 7 ≠ 8 шт'],
  [{}, { batch: expect.objectContaining({ expiry_rows: [{ qty: 8, expires_at: '2027-03-01', lot_code: null }] }) }],
] as const)('eight dated pieces with %j', (some, read) =>
  expect(readBatchForm(form({ qty: '8', ...some }), TRACKED)).toEqual(read),
)

test('a distribution must add up to the stock, and price every row', () => {
  const row = (qty: string, cost: string) => ({ qty, cost, currency: 'UAH' }) as const
  expect(readSeedRows([row('6', '1'), row('3', '1')], 10)).toBe('Сума по рядках 9 ≠ залишок на складі 10')
  expect(readSeedRows([row('10', '')], 10)).toBe('У кожному рядку ціна > 0')
})

test('batches list as undated, by date, exhausted', () => {
  const batches = [
    [0, '2026-01-01'],
    [1, '2027-05-01'],
    [1, null],
    [1, '2027-02-01'],
  ].map(([qty_remaining, expires_at], id) => ({ id, qty_remaining, expires_at }) as BatchRecord)
  expect(inHistoryOrder(batches).map(({ id }) => id)).toEqual([2, 3, 1, 0])
})

test.each([
  ['2027-03-19', 'прострочено 1 дн'],
  ['2027-03-20', 'спливає сьогодні'],
  ['2027-04-03', 'спливає за 14 дн'],
  ['2027-04-04', null],
])('on 20 March the date %s reads %s', (day, text) => expect(expiryBadge(day, null, '2027-03-20')?.text).toBe(text))
