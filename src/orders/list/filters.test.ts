import { describe, expect, test } from 'vitest'
import {
  changed,
  chooseStatus,
  exportedText,
  filterQuery,
  hasFilter,
  hasToolbarFilter,
  listQuery,
  matchingView,
  type OrderFilters,
  periodDays,
  receiptsQuery,
  resetFilters,
  searchAll,
  searchFor,
  setColumnFilter,
  shownFilters,
  startFilters,
  statusTabs,
  tabsWithoutTable,
  takeDefaultTab,
  takeHandoff,
  takeView,
  toggleAttention,
  toggleCounted,
} from './filters'

const start = startFilters(null, null)
const everything: OrderFilters = {
  ...start,
  status: 'completed',
  delivery: 'arrived',
  crmStatus: 4,
  columns: { payment: 'cod', market: 'rozetka' },
  awaitingFiscal: true,
  returnsOnly: true,
  attention: 'no_ttn',
  search: 'Ткач',
  packed: 'yes',
  period: '90d',
  page: 3,
}
const query = (filters: Partial<OrderFilters>, marketplace = 'all') =>
  Object.fromEntries(new URLSearchParams(listQuery({ ...start, ...filters }, marketplace)))

test.each([
  ['7d', 7],
  ['90d', 90],
  ['all', 9999],
  ['r:2024-03-01:2024-03-10', 10],
  ['r:2024-03-05:2024-03-05', 1],
  ['r:2024-03-30:2024-04-01', 3], // over the change to summer time
  ['nonsense', 30],
])('%s is %i days', (period, days) => expect(periodDays(period)).toBe(days))

test('a stored page size counts only when it is offered', () => {
  expect([null, '50', '75', '200'].map((stored) => startFilters(null, stored).pageSize)).toEqual([50, 50, 50, 200])
})

describe('the query', () => {
  const plain = { marketplace: 'all', days: '30', page: '1', page_size: '50' }
  test.each<[string, Partial<OrderFilters>, Record<string, string>]>([
    ['nothing chosen', {}, plain],
    ['all time', { period: 'all' }, { ...plain, days: '9999', period: 'all' }],
    ['a range', { period: 'r:2024-03-01:2024-03-10' }, { ...plain, days: '10', period: 'r:2024-03-01:2024-03-10' }],
    [
      'dates of the column win over the period',
      { period: '7d', columns: { date: '2024-03-05:2024-03-06' } },
      { ...plain, days: '7', period: 'r:2024-03-05:2024-03-06' },
    ],
    ['a market of the column', { columns: { market: 'kasta' } }, { ...plain, marketplace: 'kasta' }],
    ['search without its edges', { search: ' 318 ' }, { ...plain, days: '9999', period: 'all', search: '318' }],
    [
      'a search beyond the chosen days',
      { search: '318', period: 'r:2024-03-01:2024-03-10' },
      { ...plain, days: '9999', period: 'all', search: '318' },
    ],
    ['a delivery', { delivery: 'refused' }, { ...plain, delivery_status: 'refused' }],
    [
      'a delivery waits while receipts are awaited',
      { delivery: 'refused', awaitingFiscal: true },
      { ...plain, awaiting_fiscal: 'true' },
    ],
  ])('%s', (_, filters, expected) => expect(query(filters)).toEqual(expected))

  test('names everything, in its fixed order', () => {
    expect(listQuery({ ...everything, awaitingFiscal: false }, 'prom')).toBe(
      'marketplace=prom&days=9999&page=3&page_size=50&period=all&status=completed&delivery_status=arrived&crm_status=4' +
        '&payment=cod&returns=active&attention=no_ttn&search=%D0%A2%D0%BA%D0%B0%D1%87&packed=yes',
    )
  })
  test('receipts are issued for the orders that are listed, and for none of long ago', () => {
    const asked = (change: Partial<OrderFilters>) =>
      receiptsQuery({ ...start, awaitingFiscal: true, page: 3, ...change }, 'prom')
    expect(asked({ period: 'all' })).toBe('marketplace=prom&days=120&page=1&page_size=200&awaiting_fiscal=true')
    expect(asked({ period: 'r:2026-11-01:2026-11-30' })).toContain('&period=r%3A2026-11-01%3A2026-11-30&')
    expect(asked({ columns: { payment: 'cod' }, search: 'Ткач' })).toMatch(/days=120&.*payment=cod&.*search=/)
  })
  test('turning the page leaves the filter as it is', () => {
    expect(filterQuery({ ...start, page: 2 }, 'all')).toBe(filterQuery(start, 'all'))
  })
})

/** What each step clears and what it leaves. */
test.each<[string, OrderFilters, Partial<OrderFilters>]>([
  ['a status clears attention', chooseStatus(everything, 'waiting'), { status: 'waiting', attention: '' }],
  [
    'a search clears what could hide the order',
    searchFor(everything, '12345'),
    {
      search: '12345',
      status: 'all',
      delivery: 'all',
      crmStatus: null,
      awaitingFiscal: false,
      returnsOnly: false,
    },
  ],
  [
    'a search of all orders keeps its text alone',
    searchAll(everything),
    { ...startFilters('90d', '50'), search: everything.search },
  ],
  ['an emptied search clears nothing', searchFor(everything, ' '), { search: ' ' }],
  ['the same attention goes off', toggleAttention(everything, 'no_ttn'), { attention: '', status: 'all' }],
  [
    'a figure shows just what it has counted',
    toggleAttention(everything, 'unpaid'),
    { ...startFilters('90d', '50'), attention: 'unpaid' },
  ],
  [
    'so does one that is no attention',
    toggleCounted({ ...everything, returnsOnly: false }, 'returnsOnly'),
    { ...startFilters('90d', '50'), returnsOnly: true },
  ],
  [
    'a delivery waits while receipts are awaited',
    toggleCounted({ ...everything, awaitingFiscal: false }, 'awaitingFiscal'),
    { ...startFilters('90d', '50'), awaitingFiscal: true, delivery: 'arrived' },
  ],
  ['pressed again it leaves what was chosen since', toggleCounted(everything, 'returnsOnly'), { returnsOnly: false }],
  ['columns count only where a table shows them', shownFilters(everything, false), { columns: {}, page: 3 }],
  ['a status of the column is the status', setColumnFilter(everything, 'status', ''), { status: 'all', attention: '' }],
  [
    'another column joins the others',
    setColumnFilter(everything, 'ttn', 'no'),
    { columns: { payment: 'cod', market: 'rozetka', ttn: 'no' } },
  ],
  [
    'a hand-off brings its own filter',
    takeHandoff(everything, { attention: 'unpaid', at: 1 }),
    { ...startFilters('90d', '50'), attention: 'unpaid' },
  ],
  [
    'a hand-off of what waits now leaves a month that is over',
    takeHandoff({ ...everything, period: 'r:2026-01-01:2026-01-31' }, { delivery: 'in_transit' }),
    { ...takeHandoff(everything, { delivery: 'in_transit' }), period: '30d' },
  ],
  [
    'a saved view leaves what it does not hold',
    takeView(everything, { status: 'waiting' }),
    {
      status: 'waiting',
      delivery: 'all',
      awaitingFiscal: false,
      returnsOnly: false,
      search: '',
      packed: 'all',
    },
  ],
  ['the reset keeps the period', resetFilters(everything), { ...startFilters('90d', '50') }],
])('%s', (_, filters, change) => expect(filters).toEqual({ ...everything, page: 1, ...change }))

test.each([
  ['waiting', 'rozetka', 'waiting'],
  ['custom-7', 'prom', 'custom-7'],
  ['custom-7', 'all', 'custom-7'],
  ['custom-7', 'rozetka', 'all'],
  ['received', 'kasta', 'all'],
  ['received', 'prom', 'received'],
  ['received', 'all', 'processing'],
  [undefined, 'all', 'all'],
])('the default tab %s on %s opens %s', (tab, marketplace, status) => {
  expect(takeDefaultTab(start, tab, marketplace).status).toBe(status)
})

test.each<[Partial<OrderFilters>, string]>([
  [{}, '30 днів'],
  [{ status: 'waiting', attention: 'no_ttn' }, '30 днів, лише «Нові»'],
  [{ status: 'custom-7' }, '30 днів, лише «Чекаємо товар»'],
  [{ search: ' Ткач ' }, 'весь час, пошук «Ткач»'],
])('an export with %j takes: %s', (filters, text) =>
  expect(exportedText({ ...start, ...filters }, 'prom', [{ code: 'custom-7', name: 'Чекаємо товар' }])).toBe(text),
)

test('a view cannot hold attention and columns, so they alone are nothing to save', () => {
  const filters = changed(start, { attention: 'unpaid', columns: { ttn: 'no' } })
  expect([hasToolbarFilter(filters), hasFilter(filters)]).toEqual([false, true])
  expect([hasToolbarFilter(start), hasFilter(setColumnFilter(start, 'ttn', ''))]).toEqual([false, false])
})

test('a saved view is marked by what it shows, not by its sort', () => {
  const views = [
    { id: 1, name: 'Нові', filters: { status: 'waiting', periodValue: '30d', sortKey: 'status' } },
    { id: 2, name: 'Без періоду', filters: { status: 'waiting' } },
  ]
  const filters = chooseStatus(start, 'waiting')
  expect(matchingView(views, filters)?.id).toBe(1)
  expect(matchingView(views, changed(filters, { period: '7d' }))).toBeUndefined()
})

test.each([
  ['', 'rozetka', undefined],
  ['processing', 'rozetka', undefined],
  ['custom-7', 'prom', undefined],
  ['2', 'rozetka', 'На розгляді'],
  ['canceled,cancelled', 'prom', 'Скасовано'],
])('without a table the status "%s" on %s has a tab of its own: %s', (status, marketplace, label) => {
  const own = statusTabs(marketplace, []).length
  expect(tabsWithoutTable(marketplace, [], status)[own]?.[1]).toBe(label)
})

test('status tabs know which marketplace has which states', () => {
  const own = [{ code: 'custom-7', name: 'Чекаємо товар' }]
  const keys = (marketplace: string) => statusTabs(marketplace, own).map(([key]) => key)
  expect(keys('all')).toEqual(['all', 'waiting', 'custom-7', 'processing', 'completed', 'canceled'])
  expect(keys('rozetka')).toEqual(['all', 'waiting', 'processing', 'completed', 'canceled'])
  expect(keys('prom')).toEqual(['all', 'waiting', 'custom-7', 'received', 'completed', 'canceled'])
  expect(keys('kasta')).toEqual(['all', 'waiting', 'received', 'completed', 'canceled'])
})
