import { expect, test } from 'vitest'
import { balanceProblem, incomingPieces, marketplaceOfNumber, orderNumberIn, totalBalance } from './incomings'

test.each([
  ['Від: Ірина · Оплата за замовлення №1234', '1234'],
  ['ЗАМОВЛЕННЯ N 57, дякую', '57'],
  ['у замовленні 318 помилка', '318'],
  ['повернення боргу 500', undefined],
])('the order in "%s"', (text, number) => {
  expect(orderNumberIn(text)).toBe(number)
})

test.each([
  ['Від: Савчук І. (ФОП) · за замовлення № 57', ['Савчук І. (ФОП)', '№ 57']],
  ['замовлення 12 · Від: Ткач · рахунок 12', ['12', 'Ткач', '12']],
  ['Поповнення рахунку', []],
  ['', []],
])('what stands out in "%s"', (text, marked) => {
  const pieces = incomingPieces(text)
  expect(pieces.map((piece) => piece.text).join('')).toBe(text)
  expect(pieces.filter((piece) => piece.isMarked).map((piece) => piece.text)).toEqual(marked)
})

test('an order that was not found is looked for where such numbers come from', () => {
  expect(['912345', '20450001', '298804217'].map(marketplaceOfNumber)).toEqual(['rozetka', 'rozetka', 'prom'])
})

test.each([
  ['mono', '1 request per 60 seconds', 'ліміт, онови за хв'],
  ['mono', "Unknown 'X-Token'", 'токен не діє — онови в ФОП → Monobank'],
  ['novapay', 'Refresh Token expired', 'ключ протух — онови в NovaPay'],
  ['novapay', '502 Bad gateway', 'недоступно'],
] as const)('%s says "%s"', (provider, error, shown) => {
  expect(balanceProblem(error, provider)).toBe(shown)
})

test('the total counts every account whose balance is known, and is none before the first', () => {
  const account = { shop_id: 1, shop_name: 'ФОП Лис', provider: 'mono', balance: 100, pending: false, error: null }
  const awaited = { ...account, balance: null, pending: true }
  expect(totalBalance([account, { ...account, provider: 'novapay', balance: -20.5 }, awaited])).toBe(79.5)
  expect(totalBalance([awaited])).toBeUndefined()
})
