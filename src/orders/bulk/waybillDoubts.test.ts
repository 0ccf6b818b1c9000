import { afterEach, expect, test } from 'vitest'
import { askInBrowser, declareQuestions } from '@/core/askFirst'
import type { OrderDetail, OrderLineRecord } from '../order'
import { askedApart, waybillDoubts, waybillsQuestion } from './waybillDoubts'

const order = (local_no: number, change: Partial<OrderDetail> = {}) =>
  ({ id: local_no, local_no, status: 'received', marketplace: 'prom', shop_id: 1, ...change }) as OrderDetail
const UNPAID = { payment_option_name: 'Пром-оплата', payment_status: 'unpaid' } as const

test('before waybills in bulk, the orders are named whose goods would go out unpaid', () => {
  const orders = [
    order(1, { payment_option_name: 'cod', payment_status: '' }),
    order(2, UNPAID),
    order(3, { payment_option_name: 'cod', payment_status: 'paid', customer_return_state: 'received' }),
  ]
  const linesFor = (asked: OrderDetail[]) =>
    waybillsQuestion(asked, waybillDoubts(orders, true)).text?.split(/\n+/).slice(1)
  expect(linesFor(orders)).toEqual([
    expect.stringMatching(/^№2 — Клієнт ще не оплатив/),
    expect.stringMatching(/^№3 — Товар повернувся/),
  ])
  expect(linesFor(orders.slice(0, 1))).toEqual([])
})

/** Each takes so many pieces of one article; `left` is what its card shows. */
const taking = (id: number, quantity: number, left: number | null, change?: Partial<OrderDetail>) =>
  order(id, {
    stock_deducted: true,
    items: [{ sku: 'TK-450', quantity, stock_qty: left } as OrderLineRecord],
    ...change,
  })
test.each([
  [
    'the latest go without what was sold too often',
    [taking(1, 1, -3), taking(3, 2, -3), taking(2, 2, -3)],
    true,
    [3, 2],
  ],
  ['the last piece is reserved for its order', [taking(1, 1, 0)], true, []],
  ['nobody counts these goods', [taking(1, 1, null)], true, []],
  [
    'orders that have reserved nothing share what is left',
    [1, 2, 3].map((id) => taking(id, 1, 2, { stock_deducted: false })),
    true,
    [3],
  ],
  ['one stock for all marketplaces', [taking(1, 1, -1), taking(2, 1, -1, { marketplace: 'rozetka' })], true, [2]],
  ['each marketplace its own', [taking(1, 1, -1), taking(2, 1, -1, { marketplace: 'rozetka' })], false, [1, 2]],
])('goods that are not there: %s', (_, orders, isShared, without) => {
  expect(waybillDoubts(orders, isShared)).toEqual(
    expect.arrayContaining(without.map((id) => ({ id, about: 'missing', error: 'Немає на складі.' }))),
  )
  expect(waybillDoubts(orders, isShared)).toHaveLength(without.length)
})

afterEach(() => declareQuestions(askInBrowser))
test('whoever does not send the unpaid ones sends the others', async () => {
  const asked: string[] = []
  declareQuestions(async ({ title, text }) => {
    asked.push(`${title} ${text}`)
    return !title.includes('неоплач')
  })
  const joinable = [{ id: 6, order_id: '6', local_no: 6, collects: 500 }]
  const orders = [order(1, UNPAID), taking(2, 1, -1), order(3), order(4, UNPAID), order(5, { joinable })]
  const chosen = await askedApart(orders, waybillDoubts(orders, true))
  expect(chosen.map(({ id }) => id)).toEqual([2, 3, 5])
  expect(asked).toEqual([
    'Виписати ТТН і для 2 неоплачених? №1, №4',
    'Виписати ТТН і для 1 замовлення покупця, який замовив ще щось? №5',
    'Виписати ТТН і для 1 замовлення, де бракує товару? №2',
  ])
  // Where it holds for all of them, the last question says so.
  await askedApart([order(1, UNPAID)], waybillDoubts(orders, true))
  expect(asked).toHaveLength(3)
})
