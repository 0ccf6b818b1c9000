import { expect, test, vi } from 'vitest'
import { npLabelJob } from '../carrierLabelData'
import { pickLabels, withLabelShops } from '../labelGroups'
import type { PickItemRecord, PickListRecord, PickOrderRecord } from '../pickList'
import { labelJobs } from './pickLabels'
import { pickInvoicesPage, pickListPage } from './pickPrint'
import { pickText } from './pickText'

const order = (id: number, known: Partial<PickOrderRecord> = {}): PickOrderRecord => ({
  key: `k${id}`,
  id,
  local_no: null,
  shop_id: 1,
  ttn: '',
  carrier: '',
  print: '',
  mkt_label: 'Prom',
  qty: 1,
  note: '',
  items: [{ name: `Товар ${id}`, sku: '', image: '', qty: 1 }],
  ...known,
})
const item = (name: string, known: Partial<PickItemRecord> = {}): PickItemRecord => ({
  name,
  sku: '',
  image: '',
  qty: 1,
  ttns: [],
  order_keys: [],
  orders: 1,
  ...known,
})
const list = (known: Partial<PickListRecord>): PickListRecord => ({
  orders: 2,
  items: [],
  by_order: [],
  total_qty: 1.5,
  skipped_canceled: 0,
  link: null,
  ...known,
})

const two = list({
  items: [
    item('Тканина <b>', { sku: 'TKN', qty: 1.5, ttns: ['111', '222'], order_keys: ['k1', 'k2'], orders: 2 }),
    item('Нитки', { sku: '#prom-90000001', order_keys: ['k2'] }),
  ],
  by_order: [
    order(1, {
      local_no: 57,
      ttn: '111',
      carrier: 'Нова Пошта',
      note: 'Листівка',
      items: [item('Тканина <b>', { sku: 'TKN' })],
    }),
    order(2, { ttn: '222', note: 'Коробка', buyer_note: 'Без чека' }),
    order(3, { items: [] }),
  ],
})

test('the copied text has a block for each parcel, or a line for each product with the notes of its orders', () => {
  expect(pickText(two, 'orders')).toBe(
    'ТТН 111 (Нова Пошта) · замовлення №57\n  Коментар: Листівка\n  Тканина <b> [TKN] — 1 шт.\n\n' +
      'ТТН 222 · замовлення №2\n  Коментар: Покупець: Без чека\n  Коментар: Коробка\n  Товар 2 — 1 шт.',
  )
  expect(pickText(two, 'items')).toBe(
    'Тканина <b> [TKN] — 1,5 шт. · ТТН 111 (Нова Пошта), 222\n  Коментар: 111: Листівка\n  Коментар: 222: Покупець: Без чека\n  Коментар: 222: Коробка\n' +
      'Нитки — 1 шт.\n  Коментар: Покупець: Без чека\n  Коментар: Коробка',
  )
})

test('orders with one number are one parcel in the text and on paper', () => {
  const ttn = '20450000000001'
  const joined = list({ by_order: [order(1, { ttn, note: 'Листівка' }), order(2), order(3, { ttn, local_no: 57 })] })
  expect(pickText(joined, 'orders')).toBe(
    `ТТН ${ttn} · замовлення №1 і №57\n  Коментар: №1: Листівка\n  Товар 1 — 1 шт.\n  Товар 3 — 1 шт.\n\n` +
      'ТТН ще немає · замовлення №2\n  Товар 2 — 1 шт.',
  )
  expect(pickListPage(joined, { view: 'orders' }).match(/<section>/g)).toHaveLength(2)
})

test('printed names are text; an order without goods and costs that nobody may see are left out', () => {
  const byOrder = pickListPage(two, { view: 'orders', costs: true })
  expect(byOrder).toContain('Тканина &lt;b&gt;')
  expect(byOrder).toContain('Замовлення №57 (#1)')
  expect(byOrder.match(/<section>/g)).toHaveLength(2)
  expect(byOrder).not.toMatch(/Разом|Закупівля/)
  expect(pickListPage(two, {}) + pickInvoicesPage(two, {})).not.toContain('#prom')
  const costs = pickListPage({ ...two, cost_total: 1234.5, cost_missing: 1 }, { costs: true })
  expect(costs).toMatch(/colspan="6">Разом <small>\(без закупівлі: 1\)/)
})

test.each([
  [0, ['Накладна №1'], 30],
  [30, ['Накладна №1'], 30],
  [31, ['Накладні №1 і №2'], 60],
  [61, ['Накладні №1 і №2', 'Накладна №3'], 90],
])('%d products fill invoices of thirty rows, two to a page', (count, titles, rows) => {
  const items = Array.from({ length: count }, (_, position) =>
    item(`Товар ${position}`, { cost: 12.346, cost_sum: 1250.5 }),
  )
  const page = pickInvoicesPage(list({ items, cost_total: 99 }), {})
  expect([...page.matchAll(/<h1>(.*?)<\/h1>/g)].map(([, title]) => title)).toEqual(titles)
  expect(page.match(/<tr><td>/g)).toHaveLength(rows)
  expect(page.match(/Разом за список: 99 грн/g)).toHaveLength(1)
  if (count > 0) expect(page).toContain('<td>12,35</td><td>1250,5</td>')
})

test('each carrier gets its waybills once; what only a cabinet prints is counted apart', () => {
  const { printable, ...left } = pickLabels(
    list({
      by_order: [
        order(1, { ttn: '1', print: 'np' }),
        order(2, { ttn: '1', print: 'np' }),
        order(3, { ttn: 'R1', print: 'rd', shop_id: 2 }),
        order(4, { ttn: 'R2', print: 'rd', shop_id: 1 }),
        order(5, { ttn: 'U1', print: 'up', up_uuid: 'a-1' }),
        order(6, { ttn: 'U2', print: 'up' }),
        order(7),
      ],
    }),
  )
  expect(left).toEqual({ withoutTtn: 1, elsewhere: 1 })
  expect(printable).toHaveLength(5)
  expect(labelJobs(printable).map(({ title }) => title)).toEqual([
    'Нова Пошта · 1 ТТН',
    'ROZETKA Delivery · 1 ТТН',
    'ROZETKA Delivery · 1 ТТН',
    'Укрпошта · наклейка',
  ])
})

test('the labels of 500 parcels are asked for by an address that servers take', async () => {
  const fetch = vi.fn().mockRejectedValue(new TypeError())
  vi.stubGlobal('window', {})
  vi.stubGlobal('fetch', fetch)
  const ttns = Array.from({ length: 500 }, (_, index) => String(20_451_000_000_000 + index))
  await expect(npLabelJob(ttns).load()).rejects.toThrow()
  vi.unstubAllGlobals()
  const address: string = fetch.mock.calls[0]?.[0]
  expect(address).toContain(ttns.join())
  expect(address.length).toBeLessThan(8_000)
})

test("Rozetka's labels are asked of the ФОП that has sold, whichever ships", () => {
  const by_order = [order(1, { ttn: 'R1', print: 'rd', shop_id: 2 }), order(2, { ttn: '1', print: 'np', shop_id: 2 })]
  const asked = [
    { id: 1, marketplace: 'rozetka', shop_id: 1 },
    { id: 2, marketplace: 'rozetka', shop_id: 1 },
  ]
  expect(withLabelShops(list({ by_order }), asked).by_order.map(({ shop_id }) => shop_id)).toEqual([1, 2])
})
