import { describe, expect, test } from 'vitest'
import { ApiError } from '@/core/api/failures'
import { collectedNote, dueOf, owedOnDelivery, readCollectedSum } from './cashOnDelivery'
import { sendingProblem } from './form/sendingProblem'
import { readSides, volumetricWeight } from './form/sizes'

test.each([
  ['', 0],
  ['  ', 0],
  ['1 500 грн', 1500],
  ['1500,50', 1501],
  ['1.200,49', 1200],
  ['0', 0],
  ['грн', null],
  ['-20', null],
])('a sum to be collected, typed as «%s», is %s', (text, sum) => {
  expect(readCollectedSum(text)).toBe(sum)
})

test('what a receipt says was prepaid, no parcel collects again', () => {
  const owed = (prepaid: number) => owedOnDelivery({ amount_total: 1000, prepaid, fiscal_prepay: { amount: 200 } })
  expect([0, 200, 300].map(owed)).toEqual([800, 800, 700])
})

test.each([
  [1000, 300, '', 700],
  [1000, 1200, '', 0],
  [1000, 0, 'paid', 0],
  [999.5, 0, 'unpaid', 1000],
  [1249.5, 200.49, '', 1049],
  [1249.4, 200.5, '', 1049],
])('of %s with %s paid and the status «%s» the buyer owes %s', (amount_total, prepaid, payment_status, owed) => {
  expect(owedOnDelivery({ amount_total, prepaid, payment_status })).toBe(owed)
})

const LESS = 'На 100 грн менше, ніж винен покупець: замовлення коштуватиме 1 100 грн'
test.each([
  ['manual', 'cod', 0, 1200, null],
  ['manual', 'cod', 0, 1100, LESS],
  ['manual', 'cod', 200, 900, LESS],
  ['rozetka', 'cod', 0, 120, 'На 1 080 грн менше, ніж винен покупець: решту він лишиться винен'],
  ['manual', 'cod', 0, 0, 'Перевізник нічого не візьме: покупець лишиться винен 1 200 грн'],
  ['manual', 'bacs', 0, 0, null],
  ['manual', 'cod', 1200, 0, null],
  ['manual', 'cod', 1200, 150, 'На 150 грн більше, ніж винен покупець: замовлення коштуватиме 1 350 грн'],
  [
    'prom',
    'cod',
    1200,
    150,
    'На 150 грн більше, ніж винен покупець: доплату внесіть новим замовленням, бо суму цього визначає маркетплейс',
  ],
])('%s, %s, 1200 with %s paid: a parcel that collects %s', (marketplace, payment_option_name, prepaid, sum, note) => {
  const order = { marketplace, payment_option_name, prepaid, amount_total: 1200 }
  expect(collectedNote(order, sum)?.replace(/\s/g, ' ') ?? null).toBe(note)
})

test.each([
  [{ amount_total: 1520.456 }, 1520.46],
  [{ amount_total: 1000, prepaid: 300.1 }, 699.9],
  [{ amount_total: 1000, prepaid: 1000 }, 0],
  [{ amount_total: 1000, payment_status: 'paid' as const }, 0],
])('a buyer of %j is asked for %d', (order, sum) => {
  expect(dueOf(order)).toBe(sum)
})

describe('the size of a parcel', () => {
  test.each([
    [
      ['25,4', '20', '10'],
      [25, 20, 10],
    ],
    [['0', '20', '10'], null],
    [['301', '20', '10'], null],
    [['сто', '20', '10'], null],
    [['', '20', '10'], null],
  ])('%j is %j', (texts, sides) => {
    expect(readSides(texts)).toEqual(sides)
  })
  test.each([
    [[10, 10, 10], 0.25],
    [[40, 25, 20], 5],
    [[33, 21, 13], 2.25],
  ] as const)('a box of %j cm counts as %s kg', (dims, kg) => {
    expect(volumetricWeight(dims)).toBe(kg)
  })
})

const LATE = 'Сервер не відповів вчасно. Спробуй ще раз через хвилину.'
test.each([
  ['a refusal in the server’s words', new ApiError(504, 'НП зайнята', { detail: 'НП зайнята' }), 'НП зайнята'],
  ['a gateway', new ApiError(504, 'HTTP 504', undefined, '<html>504</html>'), LATE],
  ['a session that ended', new ApiError(401, 'HTTP 401', undefined, 'no'), 'Сесія завершилась — перезайди.'],
  [
    'an error page',
    new ApiError(500, 'HTTP 500', undefined, '<title>Oops</title><h1>Сервіс <b>зачинено</b></h1>'),
    'Сервіс зачинено',
  ],
  ['an empty page', new ApiError(500, 'HTTP 500', undefined, '<html></html>'), 'HTTP 500'],
])('%s is told in plain words', (_what, problem, text) => {
  expect(sendingProblem(problem)).toBe(text)
})
