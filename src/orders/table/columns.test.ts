import { beforeEach, expect, test, vi } from 'vitest'
import type { OrderRecord } from '../order'
import { mergeColumnOrder, moveColumn } from './columnPrefs'
import {
  type ColumnKey,
  chooserColumns,
  footerSegments,
  ORDER_COLUMNS,
  pageTotals,
  tableLayout,
  visibleColumns,
} from './columns'

const stored = new Map<string, string>()
beforeEach(() => {
  stored.clear()
  vi.stubGlobal('localStorage', { getItem: (key: string) => stored.get(key) ?? null })
})

const hidden = new Set<ColumnKey>(['delivery', 'messengers', 'names'])
const labelled = [{ crm_status_id: 3 }] as OrderRecord[]

test('commission and profit show where the service knows them, to those who may see them', () => {
  const has = (marketplace: string) =>
    ['commission', 'profit'].filter((key) =>
      visibleColumns(ORDER_COLUMNS, hidden, marketplace, []).includes(key as ColumnKey),
    )
  expect([has('all'), has('kasta')]).toEqual([['commission', 'profit'], []])
  stored.set('kordyx_user', JSON.stringify({ is_sub: true, permissions: { hidden_fields: ['profit'] } }))
  expect(has('rozetka')).toEqual(['commission'])
  expect(chooserColumns(ORDER_COLUMNS, 'rozetka')).not.toContain('profit')
})

test('the own status has a column only while some order of the page has one', () => {
  expect(visibleColumns(ORDER_COLUMNS, hidden, 'all', labelled)).toContain('crm')
  expect(visibleColumns(ORDER_COLUMNS, hidden, 'all', [])).not.toContain('crm')
})

test('the table is as wide as its columns need, and never narrower than its least width', () => {
  const width = (rows: OrderRecord[], off: Set<ColumnKey>) =>
    tableLayout(visibleColumns(ORDER_COLUMNS, off, 'all', rows)).least
  expect(width(labelled, hidden)).toBe(1486)
  expect(width([], new Set(ORDER_COLUMNS))).toBe(1180)
})

test('a window of 1280 px has room for the usual columns, own statuses among them', () => {
  expect(tableLayout(visibleColumns(ORDER_COLUMNS, hidden, 'all', labelled)).tight).toBeLessThanOrEqual(1132)
})

test('footer cells follow the order of the columns', () => {
  expect(footerSegments(['mkt', 'amount', 'status', 'ttn', 'profit', 'date'])).toEqual([
    { span: 3, hasTtn: false },
    { money: 'amount', span: 1, hasTtn: false },
    { span: 2, hasTtn: true },
    { money: 'profit', span: 1, hasTtn: false },
    { span: 1, hasTtn: false },
  ])
  expect(footerSegments(['ttn', 'amount'])[0]).toEqual({ span: 3, hasTtn: true })
})

test('cancelled and returned orders and cash on delivery are neither paid online nor waited for, and what no row tells has no sum', () => {
  const rows = [
    { amount_total: 100, payment_status: 'paid', net_profit: 10 },
    { amount_total: 50, payment_status: 'unpaid', prepaid: 20, net_profit: null },
    { amount_total: 70, payment_status: 'unpaid', status: 'canceled', is_canceled: true },
    { amount_total: 30, payment_status: 'paid', payment_option_name: 'Накладений платіж', net_profit: null },
    { amount_total: 40, payment_status: 'paid', customer_return_state: 'received' },
    { amount_total: 60, payment_status: 'paid', customer_return_state: 'waiting' },
  ] as Partial<OrderRecord>[] as OrderRecord[]
  expect(pageTotals(rows)).toEqual({ amount: 350, commission: undefined, profit: 10, paid: 180, awaited: 30 })
})

test.each([
  ['nobody knows what the sales brought', [null, null], undefined],
  ['one sale is known', [null, 40], -58],
  ['nothing was sold', [], -98],
])('beside a refused parcel and a cancelled order, where %s, the profit is summed to %s', (_where, sales, profit) => {
  const rows = [
    { net_profit: -98, delivery_status: { category: 'returned' } },
    { net_profit: 0, is_canceled: true },
    ...sales.map((net_profit) => ({ net_profit })),
  ] as OrderRecord[]
  expect(pageTotals(rows).profit).toBe(profit)
})

test('a stored order survives new, unknown and repeated columns', () => {
  const saved = [...ORDER_COLUMNS.filter((key) => key !== 'packed').reverse(), 'date', 'gone']
  const merged = mergeColumnOrder(saved, ORDER_COLUMNS)
  expect(merged.toSorted()).toEqual(ORDER_COLUMNS.toSorted())
  expect(merged[merged.indexOf('crm') + 1]).toBe('packed')
  expect(mergeColumnOrder('broken', ORDER_COLUMNS)).toEqual(ORDER_COLUMNS)
})

test('a dragged column lands beyond its target, on the side that it came from', () => {
  expect(moveColumn(ORDER_COLUMNS, 'date', 'mkt')[0]).toBe('date')
  expect(moveColumn(ORDER_COLUMNS, 'mkt', 'date').at(-1)).toBe('mkt')
  expect(moveColumn(['mkt', 'items', 'names'], 'mkt', 'items')).toEqual(['items', 'mkt', 'names'])
})
