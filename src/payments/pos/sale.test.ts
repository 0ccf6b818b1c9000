import { expect, test } from 'vitest'
import type { OrderRecord } from '@/orders/order'
import { isOfOtherGoods, isOrderOf } from '../newOrder'
import { changeOf, fieldsAfter, NO_FIELDS, saleBody } from './sale'

test.each([
  ['200', 175.5, 24.5],
  ['175,50', 175.5, 0],
  ['179', 179.1, -0.1],
  ['400', 430, -30],
])('of %s in cash for %d, the change is %d', (received, total, change) => {
  expect(changeOf('cash', received, total)).toBe(change)
})

test('what is typed while a sale is on its way belongs to the next one', () => {
  const sold = { discount: '10%', phone: '0671234567', received: '500' }
  expect(fieldsAfter(sold, sold)).toEqual(NO_FIELDS)
  expect(fieldsAfter(sold, { ...sold, phone: '0509876543' })).toEqual({ ...NO_FIELDS, phone: '0509876543' })
})

test('a sale is known by its pieces, its sum and its buyer, whatever the server calls its payment', () => {
  const body = saleBody({ shopId: 1, cart: [], discount: 0, method: 'cash', phone: '' })
  const order = { marketplace: 'pos', payment_option_name: 'Каса', items_qty: 2, amount_total: 120.01 } as OrderRecord
  const items = [{ sku: 'A', qty: 2, price: 65 }]
  const sale = { ...body, items, discount: 10 }
  expect(isOrderOf(order, sale)).toBe(true)
  expect(isOrderOf(order, { ...sale, items: [{ sku: 'A', qty: 1, price: 130 }] })).toBe(false)
  expect(isOrderOf(order, { ...sale, discount: 0 })).toBe(false)
  expect(isOrderOf({ ...order, items_qty: 0 }, sale)).toBe(true)
  expect(isOrderOf({ ...order, marketplace: 'prom' }, sale)).toBe(false)
  const named = { ...sale, customer: { phone: '067 123 45 67' } }
  expect(isOrderOf({ ...order, phone: '+380671234567' }, named)).toBe(true)
  expect(isOrderOf({ ...order, phone: '+380501234567' }, named)).toBe(false)
})

test.each([
  { lines: ['C', 'D'], isOther: true },
  { lines: ['b', ' a '], isOther: false },
  { lines: ['C', ''], isOther: false },
  { lines: [], isOther: false },
])("a colleague's sale of the same sum is told by its goods: $lines", ({ lines, isOther }) => {
  const body = saleBody({ shopId: 1, cart: [], discount: 0, method: 'cash', phone: '' })
  const items = ['A', 'B'].map((sku) => ({ sku, qty: 1, price: 65 }))
  const sold = lines.map((sku) => ({ sku }))
  expect(isOfOtherGoods(sold, { ...body, items })).toBe(isOther)
})
