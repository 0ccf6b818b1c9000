import { expect, test } from 'vitest'
import { blackBoxBadge, buyoutBadge, itemLines, ordersWord, paymentBadge, ratingBadge } from './badges'
import type { OrderRecord } from './order'

const COLLECTED = { category: 'delivered', label: 'Відправлення отримано' } as OrderRecord['delivery_status']
test.each<[string, OrderRecord['payment_status'], text: string, tone: string, more?: Partial<OrderRecord>]>([
  ['pay_on_delivery', 'unpaid', 'Післяплата', 'warn'],
  ['pay_on_delivery', 'paid', 'Післяплата', 'warn', { marketplace: 'prom' }],
  ['pay_on_delivery', 'paid', 'Післяплата ✓', 'success', { marketplace: 'prom', delivery_status: COLLECTED }],
  ['pay_on_delivery', 'paid', 'Післяплата ✓', 'success'],
  ['monobank', '', 'Карта', 'success'],
  ['monobank', 'unpaid', 'Карта', 'danger'],
  ['installment_abank', 'unpaid', 'Частинами ✕', 'danger'],
  ['installment_abank', 'paid', 'Частинами ✓', 'success'],
  ['installment_abank', '', 'Частинами', 'info'],
  ['invoice', 'unpaid', 'На рахунок', 'danger'],
  ['invoice', 'paid', 'На рахунок ✓', 'success'],
  ['invoice', '', 'На рахунок', 'neutral'],
  ['invoice', 'unpaid', 'У «Звірці»', 'warn', { uncredited: 995 }],
  ['invoice', 'unpaid', 'На рахунок', 'neutral', { customer_return_state: 'received' }],
  ['Пром-оплата', 'paid', 'Prom Оплата', 'success'],
  ['Apple Pay', '', 'Apple Pay', 'success'],
  ['checkmo', '', 'Оплата переказом', 'neutral'],
])('%s %s reads %s', (payment_option_name, payment_status, text, tone, more) => {
  const order = { marketplace: 'manual', status: 'received', amount_total: 1000, payment_option_name, payment_status }
  expect(paymentBadge({ ...order, ...more } as OrderRecord)).toMatchObject({ text, tone })
})

test.each([
  [{ taken: 3, refused: 1 }, 'warn', 'Викуп 75% · відмов 1 з 4'],
  [{ taken: 1, refused: 1 }, 'danger', 'Викуп 50% · відмов 1 з 2'],
  [{ taken: 3, refused: 0 }, 'success', 'Викуп 100% · забрав 3 з 3'],
])('a buyer who took and refused %o', (history, tone, text) => {
  expect(buyoutBadge(history, true, false)).toMatchObject({ tone, text })
})

test('the list warns only of risky buyers', () => {
  expect([ratingBadge(1, false, true), buyoutBadge({ taken: 3, refused: 0 }, false, true)]).toEqual([null, null])
  expect(blackBoxBadge({ hit: false, names: [] }, false)).toBeNull()
  expect(ratingBadge(3, false, false)?.text).toBe('Низький викуп · ~34%')
  expect(blackBoxBadge({ hit: true, names: ['Ткач', 'Бойко'] }, false)?.title).toBe(
    'Номер є в BlackBox — базі покупців, які не забрали посилку: Ткач, Бойко. Краще взяти передоплату.',
  )
})

test('the first three lines of an order, and how many are left', () => {
  const items = [2, 2.5, 0.25, 1, 1].map((qty, index) => ({ name: index ? `Товар ${index}` : '', qty }))
  expect(itemLines(items, 5)).toEqual({
    lines: [
      { name: 'Без назви', quantity: '×2' },
      { name: 'Товар 1', quantity: '×2.5' },
      { name: 'Товар 2', quantity: '×0.25' },
    ],
    rest: 2,
  })
  expect(itemLines([], 0, 'Кабель')).toEqual({ lines: [{ name: 'Кабель', quantity: '' }], rest: 0 })
})

test('orders are counted in good Ukrainian', () => {
  expect([1, 4, 21, 104, 5, 11, 12, 111].map(ordersWord)).toEqual([
    ...Array(4).fill('замовлення'),
    ...Array(4).fill('замовлень'),
  ])
})
