import { expect, test } from 'vitest'
import { PAYMENT_OPTIONS } from '@/core/vocab/payments'
import type { OrderDetail } from '@/orders/order'
import { isSumClear, sumQuestion } from './typedSum'

const OWN = { marketplace: 'manual', status: 'received', payment_option_name: PAYMENT_OPTIONS.cod, amount_total: 1200 }
const PART = { payment_option_name: PAYMENT_OPTIONS.part }
const PAID = ['Решту вже сплачено', 'Така ціна']
const JOINABLE = {
  joinable: [
    { id: 7, order_id: '7', local_no: null, collects: 400 },
    { id: 8, order_id: '8', local_no: null, collects: 600 },
  ],
}

test.each<[what: string, order: object, typed: string, asked: string[]]>([
  ['what the buyer owes', {}, '1200', []],
  ['nothing', {}, '', []],
  ['less', {}, '1000', PAID],
  ['less, and just the rest has come', { uncredited: 200 }, '1000', PAID],
  ['less, where a part was to be paid in advance', PART, '1000', PAID],
  ['the same, once that is noted', { ...PART, prepaid: 200 }, '900', PAID],
  [
    'all, though a part is said to have come',
    { prepaid: 200, is_prepaid_removable: true },
    '1200',
    ['Передоплати не було', 'Така ціна'],
  ],
  ['less for a marketplace', { marketplace: 'prom' }, '1000', ['Решту вже сплачено', 'Решту ще винен']],
  ['more', {}, '1300', []],
  ['as much as all his orders cost', JOINABLE, '2200', ['Це й за #7, #8', 'Така ціна']],
  ['as much as two of them cost', JOINABLE, '1800', ['Це й за #8', 'Така ціна']],
  ['more, which is the money of none of them', JOINABLE, '1700', ['Така ціна']],
])('the carrier is to collect %s: only the seller knows why', (_, known, collected, asked) => {
  const order = { ...OWN, ...known } as OrderDetail
  const { options, answer } = sumQuestion(order, { collected })
  expect(options.map(([, text]) => text)).toEqual(asked)
  expect(answer).toBeUndefined()
  expect(isSumClear(order, { collected })).toBe(asked.length === 0)
  expect(isSumClear(order, { collected, meaning: 'price' })).toBe(true)
})

test('a sum that nobody can read is asked for again', () => {
  expect(isSumClear(OWN as OrderDetail, { collected: 'багато' })).toBe(false)
})
