import { expect, test } from 'vitest'
import { resumedWait } from './competitor'
import { windowOfPeriod } from './decision'
import { readConclusion } from './marketReport'
import { handedAddress, marketOfAddress } from './marketRun'
import { buyerPreview, hasPrice, type PriceForm, saveRequest } from './pricing'

const form: PriceForm = { isProm: true, price: '1,000.50', discount: '', unit: 'percent', until: '', oldPrice: null }

test.each([
  [{}, { base_price: 1000.5 }],
  [{ discount: '15' }, 'Prom вимагає дату закінчення знижки'],
  [
    { isProm: false, price: '1100', oldPrice: 1200 },
    { price: 1100, price_old: 1200 },
  ],
  [{ isProm: false, price: '1300', oldPrice: 1200 }, { price: 1300 }],
  [{ isProm: false, price: '' }, 'Введіть ціну продажу'],
])('a price form with %o asks for %o', (typed, request) => expect(saveRequest({ ...form, ...typed })).toEqual(request))

const reduced = { price: 90, original_price: 100, discount: { type: 'percent', value: 10 } as const }
test.each([
  [{ base_price: 100, discount_value: 10, discount_type: 'percent' }, true],
  [{ base_price: 100, discount_value: 10, discount_type: 'amount' }, false],
  [{ base_price: 90 }, false],
  [{ clear_discount: true }, false],
] as const)('a card of 90 in place of 100 has the price of %o: %s', (request, isDone) =>
  expect(hasPrice(reduced, request)).toBe(isDone),
)
test.each([
  [{ price: 90 }, true],
  [{ price: 90, price_old: 100 }, true],
  [{ price: 90, price_old: 110 }, false],
  [{ price: 90, clear_discount: true }, false],
] as const)('a Rozetka card of 90, once 100, has the price of %o: %s', (request, isDone) =>
  expect(hasPrice({ ...reduced, discount: null }, request)).toBe(isDone),
)

test('a discount that eats the price has no preview', () =>
  expect(buyerPreview({ ...form, discount: '120' })).toBeNull())

test.each([
  ['https://prom.ua/ua/c1-x.html', 'prom'],
  ['https://bt.rozetka.com.ua/ua/x/c80124/', 'rozetka'],
  ['https://evil.test/?prom.ua', null],
  ['https://prom.ua@evil.test/', null],
  ['https://notprom.ua/', null],
])('%s belongs to %s', (address, market) => expect(marketOfAddress(address)).toBe(market))

test('a handed address that cannot be decoded is none', () => expect(handedAddress('#market?url=%E0%A4%A')).toBeNull())

test.each([
  ['r:2025-03-01:2025-03-10', 10],
  ['r:2000-01-01:2025-01-01', 3650],
  ['7d', 7],
  ['x', null],
])('the period %s is a window of %s', (period, days) => expect(windowOfPeriod(period)).toBe(days))

test('a wait is resumed for four minutes', () => {
  expect([239_000, 241_000].map((now) => resumedWait({ prev: null, started: 0 }, now) !== null)).toEqual([true, false])
})

test('a conclusion is read as its verdict and paragraphs', () => {
  expect(readConclusion('ВИСНОВОК: Так\n\n**Ціна.** 5\n\n\nДалі')).toEqual({
    verdict: 'Так',
    paragraphs: [['', 'Ціна.', ' 5'], ['Далі']],
  })
})
