import { expect, test } from 'vitest'
import type { SellableItem } from '@/stock/stock'
import { type PosCartLine, priceOf, scannedItem, totalsOf, typedPrice, withItem } from './cart'

const line = (price: string): PosCartLine => ({ sku: 'A', name: 'Чашка', price, qty: 1, noPrice: false })

test.each([
  ['250', '10%', 225],
  ['250', '12,5%', 218.75],
  ['250', '300', 0],
  ['250', '-5', 250],
  ['250', 'трохи', 250],
  ['2500', '1 200', 1300],
  ['199.99', '15%', 169.99],
])('%s less "%s" is %d', (price, discount, total) => {
  expect(totalsOf([line(price)], discount).total).toBe(total)
})

test.each([
  ['12,50 грн', 12.5],
  ['', 0],
  ['1.200,50', 1200.5],
  ['1,200.50', 1200.5],
])('a price typed as "%s" is %d', (typed, price) => {
  expect(priceOf(line(typedPrice(typed)))).toBe(price)
})

test('goods that cost kopecks too are sold at their price', () => {
  const item = { sku: 'A', name: 'Чашка', price: 12.5 } as SellableItem
  expect(withItem([], item).map(priceOf)).toEqual([12.5])
})

test.each([
  [['AB-10', 'AB-1'], 'AB-1'],
  [['AB-10'], 'AB-10'],
  [['AB-10', 'AB-11'], undefined],
])('of %j the code "ab-1" means %s', (found, sku) => {
  const items = found.map((one) => ({ sku: one }) as SellableItem)
  expect(scannedItem(items, 'ab-1')?.sku).toBe(sku)
})
