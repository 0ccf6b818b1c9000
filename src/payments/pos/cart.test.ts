import { expect, test } from 'vitest'
import { matches } from '@/core/search'
import { askGoods, findScanned } from '@/stock/soldGoods'
import type { SellableItem } from '@/stock/stock'
import {
  checkPrices,
  type PosCartLine,
  priceOf,
  shortageText,
  totalsOf,
  typedPrice,
  withEmptied,
  withGoods,
  withItem,
} from './cart'

const line = (price: string): PosCartLine => ({ sku: 'A', name: 'Чашка', price, qty: 1, noPrice: false })

test.each([
  ['250', '10%', 225],
  ['250', '12,5%', 218.75],
  ['250', '300', 0],
  ['250', '-5', 250],
  ['250', 'трохи', 250],
  ['2500', '1 200', 1300],
  ['199.99', '15%', 169.99],
  ['299.70', '5%', 284.72],
])('%s less "%s" is %d', (price, discount, total) => {
  expect(totalsOf([line(price)], discount).total).toBe(total)
})

test.each([
  ['12,50 грн', 12.5],
  ['1 200,50 грн.', 1200.5],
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

test('a receipt that was emptied by mistake comes back beside what was scanned since', () => {
  const now = [line('250'), { ...line('90'), sku: 'B' }]
  const back = withEmptied(now, [{ ...line('200'), qty: 2 }])
  expect(back.map(({ sku, qty, price }) => [sku, qty, price])).toEqual([
    ['A', 3, '200'],
    ['B', 1, '90'],
  ])
})

test.each([
  [{ qty: 0 }, 'На складі менше, ніж у чеку: Плед — залишок стане 0.'],
  [{ qty: 0, on_order: true }, null],
])('of goods with %j the till says: %s', (stock, text) => {
  expect(shortageText(withItem([], { sku: 'A', name: 'Плед', price: 900, image: null, ...stock }))).toBe(text)
})

test.each([
  ['ab-1', ['AB-10', 'AB-1'], 'AB-1'],
  ['ab-1', ['AB-10'], 'AB-10'],
  ['ab-1', ['AB-10', 'AB-11'], undefined],
  // The label "AB-1", scanned with the Ukrainian keyboard on.
  ['ФИ-1', ['AB-10', 'AB-1'], 'AB-1'],
  ['ФИ-1', ['AB-10'], undefined],
  ['ФИ-1', ['ФИ-1', 'AB-1'], 'ФИ-1'],
  // "D-12" arrives with a letter that looks like a Latin "B".
  ['В-12', ['B-12', 'D-12'], 'D-12'],
  ['В-12', ['B-12'], 'B-12'],
])('the code "%s" means, of %j, %s', async (code, skus, sku) => {
  const find = async (text: string) =>
    skus.filter((one) => matches(text, one)).map((one) => ({ sku: one }) as SellableItem)
  expect((await findScanned(code, find))?.sku).toBe(sku)
})

test.each([
  ['as listed', {}, 600, 'було «549 ₴», тепер «600 ₴»', 600],
  ['typed by the seller', { price: '500' }, 600, undefined, 500],
  ['still the same', {}, 549, undefined, 549],
])('a price %s', async (_, change, now, told, price) => {
  const item = { sku: 'A', name: 'Чашка', price: 549 } as SellableItem
  let cart = withItem([], item).map((line) => ({ ...line, ...change }))
  const show = (items: readonly SellableItem[]) => (cart = [...withGoods(cart, items)] as typeof cart)
  const problem = await checkPrices(cart, async () => [{ ...item, price: now }], show).catch(String)
  expect(problem?.replace(/\s/g, ' ').match(/було.*?», тепер «.*?»/)?.[0]).toBe(told)
  expect(cart.map(priceOf)).toEqual([price])
})

test('goods that are hidden while they stand in a cart stay as they are there', async () => {
  const similar = { sku: 'A-2', name: 'Чашка велика', price: 900 } as SellableItem
  expect(await askGoods(['A'], async () => [similar])).toEqual([])
})
