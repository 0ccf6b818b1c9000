import { expect, test, vi } from 'vitest'
import { mergedForm } from '@/core/api/mergedForm'
import { declareQuestions, type Question } from '@/core/askFirst'
import { componentsOf } from './kits/kitForm'
import { orderDoubts, orderLine, shortOf, stockOptions, suggestItems } from './manualOrder'
import { type ManualProductRecord, priceText } from './manualProduct'
import { askBeforeTying, priceChange, togglePage, tyingQuestion } from './offers/offerRules'
import { fieldsNow, productBody, productFields, type SizeRow, startProductForm } from './own/productForm'
import { DEFAULT_PRICING_RULES, markedUpPrice, type PricingRules } from './pricingRules'
import { sizeProblem } from './sizeProblem'
import { chosenPairCount } from './skuUnify'
import type { SupplierFeedRecord } from './supplierFeed'
import { selectionDifference } from './trackedProducts'

// The defaults add 30%. With 25% and 15 on top, 1000 becomes 1265, and rounding to a final 9 gives
// 1269. A price of 1309 already ends in 9 and stays, while 1309.5 has to go on to 1319. With no
// markup the price stays 1000 and the minimum lifts it to 1500.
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

// Both changes are 2.5%, yet the rise reads 3 and the fall 2. An earlier price of 0 gives no mark,
// as there is no percentage of zero.
test.each([
  [200, 205, { isUp: true, percent: 3 }],
  [200, 195, { isUp: false, percent: 2 }],
  [0, 195, null],
])('a price that goes from %d to %d', (prev_price, price, mark) => {
  expect(priceChange({ price, prev_price })).toEqual(mark)
})

const numbers = (from: number, count: number) => Array.from({ length: count }, (_, place) => from + place)

// A size without a price takes the common one, so 900 beside an empty size under 1150 shows a
// range. Equal prices collapse into one, and 0 does not count as a price.
test.each([
  [null, [990, 990], '990 ₴'],
  [1150, [900, null], '900–1 150 ₴'],
  [650, [], '650 ₴'],
  [null, [null, 0], '—'],
])('a product at %s whose sizes cost %j is shown at %s', (price, prices, text) => {
  const variations = prices.map((price) => ({ size: 'M', sku: 'M', price, cost_price: null, qty: 1 }))
  // The formatted text may hold non-breaking spaces, which \s matches too, so the expected strings
  // can use plain ones.
  expect(priceText({ price, variations }).replace(/\s/g, ' ')).toBe(text)
})

// A size is a problem when it lacks a price, or has 0, while another size has one and there is no
// common price to fall back on.
test.each([
  ['', ['650', ''], 'Розмір 2 без ціни'],
  ['', ['650', '0'], 'Розмір 2 без ціни'],
  ['700', ['650', ''], null],
  ['', ['', ''], null], // goods whose price nobody knows yet
])('sizes at "%s" in common and %j of their own: %s', (price, prices, problem) => {
  // Sizes are named from 1, so the "Розмір 2" in the expected text is the second price of the
  // list.
  const rows = prices.map((price, place) => ({ size: `${place + 1}`, sku: `S-${place}`, price, qty: '1' }))
  if (problem) expect(sizeProblem(rows, price)).toContain(problem)
  else expect(sizeProblem(rows, price)).toBeNull()
})

test('who may not price a stored size can still change the rest of its product', () => {
  // The same two prices are a problem in the table above. Here held marks both rows as stored, and
  // the callback allows pricing for new rows alone, so the missing price is not held against this
  // person.
  const rows = ['650', ''].map((price, place) => ({
    size: `${place + 1}`,
    sku: `S-${place}`,
    price,
    qty: '1',
    held: 1,
  }))
  expect(sizeProblem(rows, '', ({ held }) => held === undefined)).toBeNull()
})

test("a page's offers are chosen only up to the limit", () => {
  // With 495 already chosen, a page of 50 adds its first 5 and stops at 500.
  expect(togglePage(numbers(0, 495), numbers(1000, 50)).slice(495)).toEqual(numbers(1000, 5))
})

/**
 * The seller has 5 pieces at 749, and the price list would make that 9 pieces at 569.
 */
const GOODS = { sku: 'CUP', qty: 5, target_qty: 9, price: 749, target_price: 569 }
// Pieces drop out of the question if the list does not sync them or the seller keeps his own. An
// unknown current price leaves just the new one to tell. The pattern of an empty line means that
// nothing is asked, as with an equal price or a price of 0.
test.each([
  ['a list of prices alone', GOODS, { sync_qty: false }, /^CUP: ціна 749 ₴, стане 569 ₴\n\nДалі ціну/],
  ['beside own pieces', GOODS, { keeps_own_qty: true }, /^CUP: ціна 749 ₴, стане 569 ₴\n\nДалі ціну/],
  ['in their place', GOODS, {}, /^CUP: у вас 5 шт, стане 9; ціна 749 ₴, стане 569 ₴\n\nДалі залишок і ціну/],
  ['a server that tells no price', { ...GOODS, price: null }, { sync_qty: false }, /^CUP: ціна стане 569 ₴/],
  ['the same price', { ...GOODS, price: 569 }, { sync_qty: false }, /^$/],
  ['goods that are not on sale', { ...GOODS, price: 0 }, { sync_qty: false }, /^$/],
])('before a price list changes what the seller has set, he is asked: %s', (_, goods, rules, question) => {
  const told = tyingQuestion([goods], { sync_qty: true, sync_price: true, ...rules })
  expect(told.replaceAll('\u00a0', ' ')).toMatch(question)
})

// A question comes up while there are pieces on sale, or at 0 pieces when some sold ones still
// wait to be sent. A negative or unknown quantity asks nothing, even with 4 to be sent.
test.each([
  ['some on sale', 5, 4, /^CUP: 5 шт\. Якщо це його залишок/],
  ['all sold, some still to be sent', 0, 4, /^CUP: 4 шт продано й чекають відправки\. Якщо вони ще в нього/],
  ['all sold and sent', 0, 0, undefined],
  ['more sold than there were', -4, 4, undefined],
  ['nobody counts', null, 4, undefined],
])('before a price list counts them, he is asked whose his pieces are: %s', async (_, qty, to_send, question) => {
  const asked: Question[] = []
  // Records the question and answers yes: push returns the new length, which is above 0.
  declareQuestions(async (one) => asked.push(one) > 0)
  vi.stubGlobal('confirm', () => true)
  // Prices are not synced here, so the question about pieces is the one that can come up.
  const feed = { sync_qty: true, keeps_own_qty: true, sync_price: false } as SupplierFeedRecord
  const tying = await askBeforeTying([{ ...GOODS, qty, to_send }], feed)
  // The yes to a question is what sets owns_none; where nothing was asked the answer stays empty.
  expect(tying).toEqual(question ? { owns_none: true } : {})
  expect(asked).toEqual(question ? [expect.objectContaining({ text: expect.stringMatching(question) })] : [])
})

test('suggestions take thirty of the catalogue, then what only the stock has', () => {
  // Numbers become articles such as A35, so the expected lists below read as ranges.
  const options = (skus: number[]) =>
    stockOptions(
      skus.map((sku) => ({ sku: `A${sku}`, name: null, price: 1, qty: 1 })),
      {},
    )
  // The catalogue gives A0 to A29. The stock has A35 to A64, but A35 to A39 are in the catalogue
  // too and are left out even though they did not fit among the thirty. A40 to A59 then fill the
  // list up to 50.
  const found = suggestItems('a', options(numbers(0, 40)), options(numbers(35, 30)))
  expect(found).toEqual(options([...numbers(0, 30), ...numbers(40, 20)]))
  // Enter takes the first one.
  expect(suggestItems('a3', options([39, 30, 3]), options([38]))).toEqual(options([3, 39, 30, 38]))
  // Goods whose article is a generated "#manual-" one are not offered at all.
  expect(stockOptions([{ sku: '#manual-7', name: 'Мило', price: 1, qty: 1 }], {})).toEqual([])
})

test('a sure pair that is also chosen by hand counts once', () => {
  expect(chosenPairCount([{ tier: 'sure' }, { tier: 'likely' }], 5)).toBe(6)
})

test('only what differs from the stored choice of products is saved', () => {
  // Tracked is true on both sides and so is not sent. Hidden turns from false to true and is
  // included. Unknown is not in the stored list but is still excluded, while new, also not in that
  // list, lands on neither side.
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
  // JavaScript lists integer-like keys first and in ascending order, so this object yields 1001,
  // 1002, JACKET, VEST. The order therefore has to come from the rows. The component with 0 pieces
  // is dropped, and VEST, which the rows lack, goes to the end.
  const merged = { '1002': 2, '1001': 0, JACKET: 1, VEST: 1 }
  expect(componentsOf(merged, rows)).toEqual([...rows, { sku: 'VEST', qty: 1 }])
})

test('two people change the sizes of a product: each size keeps what either has changed, whatever its article is by now', () => {
  const sizeOf = (size: string, sku: string, qty: number) => ({ size, sku, price: null, cost_price: 90, qty })
  const product = (...variations: ManualProductRecord['variations']) =>
    ({ id: 1, shop_id: 1, name_uk: 'Сукня', variations }) as ManualProductRecord
  // The opened sizes get the ids 0, 1 and 2, and the merge below recognises them by these.
  const opened = startProductForm(product(sizeOf('S', 'A-S', 3), sizeOf('M', 'A-M', 5), sizeOf('L', 'A-L', 7)))
  // Plays one person's save: changes a single size of the opened form, merges it with what is
  // stored now, and returns article, quantity and price of each size that would be sent.
  function saved(size: string, change: Partial<SizeRow>, now: ManualProductRecord) {
    const sizes = opened.sizes.map((row) => (row.size === size ? { ...row, ...change } : row))
    const form = { opened: productFields(opened), typed: productFields({ ...opened, sizes }) }
    // Both sides need the same keys. S is found by its article. M is found by its name, since A-M
    // is no longer stored, and keeps key 1 despite its new article. XL matches nothing opened and
    // gets a key of its own.
    const whole = mergedForm('product', form, fieldsNow(now, opened))
    const { variations } = productBody({ ...whole, sizes: Object.values(whole.sizes) }, 1)
    return variations.map((one) => [one.sku, one.qty, one.price])
  }
  // One was sold, one has got another article, one was removed, and one is new.
  const now = product(sizeOf('S', 'A-S', 2), sizeOf('M', 'B-M', 4), sizeOf('XL', 'A-XL', 1))
  const others = [
    ['A-S', 2, null],
    ['A-XL', 1, null],
  ]
  // Only the price was typed, so the article B-M and the 4 pieces stored meanwhile are kept.
  expect(saved('M', { price: '70' }, now)).toEqual([others[0], ['B-M', 4, 70], others[1]])
  expect(saved('S', { sku: 'C-S' }, now)).toEqual([['C-S', 2, null], ['B-M', 4, null], others[1]])
  // Each of these collides with the stored change: M got two different new articles, L was removed
  // while its quantity was edited, and the quantity of S went to 2 there and to 9 here.
  for (const [size, change] of [
    ['M', { sku: 'C-M' }],
    ['L', { qty: '9' }],
    ['S', { qty: '9' }],
  ] as const)
    expect(() => saved(size, change, now), size).toThrow('змінив хтось інший')
})

// An empty field or the bare prefix is no reason to ask, nor is a full foreign number. After +380
// nine digits are expected, so eight or ten of them raise the question, as does a short local
// number.
test.each([
  ['', false],
  ['+380', false],
  ['067 111-22-33', false],
  ['+48 601 234 567', false],
  ['+380 67 111 22 7', true],
  ['+380 67 111 22 333', true],
  ['0671112', true],
])('an order for "%s" is asked about: %s', (phone, isAsked) => {
  expect(orderDoubts([], phone) !== '').toBe(isAsked)
})

// The last column is the stock to warn about, or null for no warning. Two lines of 2 pieces add up
// to 4 against a stock of 3, so both lines are short. Goods bought on order, and goods nobody
// counts, are not held to a number.
test.each([
  ['the only piece', { qty: 1 }, [1], null],
  ['the only piece, which is sold already', { qty: 0 }, [1], 0],
  ['more than there are, in two lines', { qty: 3 }, [2, 2], 3],
  ['what is bought once it is ordered', { qty: 0, on_order: true }, [1], null],
  ['what nobody counts', { qty: null }, [5], null],
])('an order for %s', (_, known, pieces, left) => {
  const [option] = stockOptions([{ sku: 'LP-1', name: 'Платівка', price: 900, ...known }], {})
  if (!option) throw new Error('No goods')
  const lines = pieces.map((qty) => orderLine(option, 900, qty))
  expect(lines.map((line) => shortOf(line, lines))).toEqual(pieces.map(() => left))
  // The empty phone raises no doubt of its own, so the text is about stock alone. Goods that are
  // short in two lines are named once.
  expect(orderDoubts(lines, '')).toBe(left === null ? '' : `«Платівка»: на складі ${left}. Усе одно продати?`)
})
