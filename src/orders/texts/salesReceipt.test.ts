/*
 * Checks the sales receipt by its readable words: the HTML is flattened into fields parted by
 * bars, and the assertions look for runs of neighbouring fields. One order has nearly everything
 * filled in, the other little besides its goods.
 */
import { expect, test } from 'vitest'
import type { OrderDetail } from '../order'
import { receiptHtml } from './salesReceipt'

const order = {
  id: 5,
  order_id: '298',
  ttn: '',
  client_first_name: '',
  client_last_name: '',
  phone: '',
  delivery_address: '',
  items: [
    { sku: 'TK-1', name: 'Кухоль <b>', price: 100, quantity: 2, total: 200 },
    { sku: '#manual-9', name: 'Чай', price: 49.6, quantity: 1, total: 49.6 },
  ],
} as unknown as OrderDetail
/**
 * The style block goes first, then each run of tags with the space around it becomes one bar;
 * other white space, non-breaking included, ends as a plain space. An escaped `&lt;b&gt;` is no
 * tag and survives.
 */
const text = (html: string) =>
  html
    .replace(/<style>.*<\/style>/s, '')
    .replace(/(\s*<[^>]+>\s*)+/g, '|')
    .replace(/\s/g, ' ')

test('a receipt with everything, and one with nothing known', () => {
  const full = {
    ...order,
    ttn: '2045',
    date_created: '2026-12-28T22:30:00Z',
    client_first_name: 'Оля',
    phone: '+380501112233',
    shop_name: 'Дім',
    amount_total: 249.6,
  }
  const html = receiptHtml(full, ['data:1', 'data:2'])
  expect(text(html)).toContain('|Товарний чек №298|№ 298|')
  // Kyiv is two hours ahead of UTC in winter, so 22:30 on the 28th is 00:30 on the 29th.
  expect(text(html), 'the clock of the buyer, not of a seller abroad').toContain('|Дата: 29.12.2026, 00:30:00|')
  expect(text(html)).toContain('|Покупець: Оля +380501112233|Доставка: —|Продавець: Дім|ТТН: 2045|')
  expect(text(html)).toContain(
    '|1. TK-1. Кухоль &lt;b&gt;|200 грн|100 x 2|2. Чай|49,60 грн|49,60 x 1|Підсумок: 249,60 грн|',
  )
  expect(html.match(/<img/g)).toHaveLength(2)
  // The goods come to 249.60, so a total of 200 leaves 49.60 off and one of 300 adds 50.40; below,
  // a delivery cost of 50.40 gives that same sum another label.
  expect(text(receiptHtml({ ...full, amount_total: 200 }))).toContain('|Знижка|49,60 грн|Підсумок: 200 грн|')
  expect(text(receiptHtml({ ...full, amount_total: 300 }))).toContain('|Надбавка|50,40 грн|Підсумок: 300 грн|')
  const withDelivery = { ...full, amount_total: 300, delivery_cost: 50.4 }
  expect(text(receiptHtml(withDelivery, []))).toContain('|Доставка|50,40 грн|Підсумок: 300 грн|')

  // With no amount_total the total is 0, and no price change is worked out from it.
  const bare = receiptHtml(order, [null, null])
  expect(text(bare)).toContain('|Покупець: —|Доставка: —|1. TK-1')
  expect(text(bare)).toContain('|Підсумок: 0 грн|')
  expect(bare).not.toMatch(/ТТН|<img/)
})
