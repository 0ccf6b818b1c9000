import { expect, test } from 'vitest'
import { componentsOf } from './kits/kitForm'
import { stockOptions, suggestItems } from './manualOrder'
import type { ManualProductRecord } from './manualProduct'
import { priceChange, togglePage } from './offers/offerRules'
import { productBody, startProductForm, withFreshFigures } from './own/productForm'
import { DEFAULT_PRICING_RULES, markedUpPrice, type PricingRules } from './pricingRules'
import { chosenPairCount } from './skuUnify'
import { selectionDifference } from './trackedProducts'

test.each<[Partial<PricingRules>, number]>([
  [{}, 1300],
  [{ markup_pct: 14 }, 1140],
  [{ markup_pct: 25, markup_fixed: 15, round_to: '9' }, 1269],
  [{ markup_fixed: 9, round_to: '9' }, 1309],
  [{ markup_fixed: 9.5, round_to: '9' }, 1319],
  [{ markup_pct: null, round_to: '10', min_price: 1500 }, 1500],
])("a supplier's 1000 under %j becomes %d", (rules, price) => {
  expect(markedUpPrice(1000, { ...DEFAULT_PRICING_RULES, ...rules })).toBe(price)
})

test.each([
  [200, 205, { isUp: true, percent: 3 }],
  [200, 195, { isUp: false, percent: 2 }],
  [0, 195, null],
])('a price that goes from %d to %d', (prev_price, price, mark) => {
  expect(priceChange({ price, prev_price })).toEqual(mark)
})

const numbers = (from: number, count: number) => Array.from({ length: count }, (_, place) => from + place)

test("a page's offers are chosen only up to the limit", () => {
  expect(togglePage(numbers(0, 495), numbers(1000, 50)).slice(495)).toEqual(numbers(1000, 5))
})

test('suggestions take thirty of the catalogue, then what only the stock has', () => {
  const options = (skus: number[]) =>
    stockOptions(
      skus.map((sku) => ({ sku: `A${sku}`, name: null, price: 1, qty: 1 })),
      {},
    )
  const found = suggestItems('a', options(numbers(0, 40)), options(numbers(35, 30)))
  expect(found).toEqual(options([...numbers(0, 30), ...numbers(40, 20)]))
  // Enter takes the first one.
  expect(suggestItems('a3', options([39, 30, 3]), options([38]))).toEqual(options([3, 39, 30, 38]))
  expect(stockOptions([{ sku: '#manual-7', name: 'Мило', price: 1, qty: 1 }], {})).toEqual([])
})

test('a sure pair that is also chosen by hand counts once', () => {
  expect(chosenPairCount([{ tier: 'sure' }, { tier: 'likely' }], 5)).toBe(6)
})

test('only what differs from the stored choice of products is saved', () => {
  const changes = new Map(Object.entries({ tracked: true, hidden: true, unknown: false, new: true }))
  expect(
    selectionDifference(
      [
        ['tracked', 1, true],
        ['hidden', 2, false],
      ],
      changes,
    ),
  ).toEqual({
    include: ['hidden'],
    exclude: ['unknown'],
  })
})

test("a changed kit keeps the order of its rows, whatever the articles look like, and a colleague's component", () => {
  const rows = [
    { sku: 'JACKET', qty: 1 },
    { sku: '1002', qty: 2 },
  ]
  const merged = { '1002': 2, '1001': 0, JACKET: 1, VEST: 1 }
  expect(componentsOf(merged, rows)).toEqual([...rows, { sku: 'VEST', qty: 1 }])
})

test('a size that a colleague has removed or given another article comes back only with the user’s own figures', () => {
  const sizeOf = (size: string, sku: string, qty: number) => ({ size, sku, price: null, cost_price: 90, qty })
  const product = (...variations: ManualProductRecord['variations']) =>
    ({ id: 1, shop_id: 1, name_uk: 'Сукня', variations }) as ManualProductRecord
  const opened = product(sizeOf('S', 'A-S', 3), sizeOf('M', 'A-M', 5), sizeOf('L', 'A-L', 7))
  const form = startProductForm(opened)
  const typed = { ...form, sizes: form.sizes.map((row) => (row.size === 'L' ? { ...row, qty: '9' } : row)) }
  const saved = withFreshFigures(productBody(typed, 1), opened, product(sizeOf('S', 'A-S', 2), sizeOf('M', 'B-M', 5)))
  expect(saved.variations.map(({ sku, qty }) => [sku, qty])).toEqual([
    ['A-S', 2],
    ['A-L', 9],
    ['B-M', 5],
  ])

  const repriced = { ...form, sizes: form.sizes.map((row) => (row.size === 'M' ? { ...row, price: '70' } : row)) }
  expect(withFreshFigures(productBody(repriced, 1), opened, product(sizeOf('M', 'B-M', 4))).variations).toMatchObject([
    { sku: 'B-M', qty: 4, price: 70 },
  ])

  // Both have given it another article: its pieces count once.
  const renamed = { ...form, sizes: form.sizes.map((row) => (row.size === 'M' ? { ...row, sku: 'C-M' } : row)) }
  expect(withFreshFigures(productBody(renamed, 1), opened, product(sizeOf('M', 'B-M', 4))).variations).toMatchObject([
    { sku: 'C-M', qty: 4 },
  ])
})
