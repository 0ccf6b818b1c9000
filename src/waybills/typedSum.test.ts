import { expect, test } from 'vitest'
import { PAYMENT_OPTIONS } from '@/core/vocab/payments'
import type { OrderDetail } from '@/orders/order'
import { isSumClear, sumQuestion, type TypedSum } from './typedSum'

const OWN = { marketplace: 'manual', status: 'received', payment_option_name: PAYMENT_OPTIONS.cod, amount_total: 1200 }
const PART = { payment_option_name: PAYMENT_OPTIONS.part }
const PAID = ['Решту вже сплачено', 'Така ціна']
const JOINABLE = { joinable: [{ order_id: '7', local_no: null }] }

test.each<[what: string, order: object, typed: string, asked: string[], likely?: TypedSum['meaning']]>([
  ['what the buyer owes', {}, '1200', []],
  ['nothing', {}, '', []],
  ['less', {}, '1000', PAID],
  ['less, and just the rest has come', { uncredited: 200 }, '1000', PAID, 'paid'],
  ['less, and something else has come', { uncredited: 300 }, '1000', PAID],
  ['less, where a part was to be paid in advance', PART, '1000', PAID, 'paid'],
  ['the same, once that is noted', { ...PART, prepaid: 200 }, '900', PAID],
  [
    'all, though a part is said to have come',
    { prepaid: 200, is_prepaid_removable: true },
    '1200',
    ['Передоплати не було', 'Така ціна'],
  ],
  ['less for a marketplace', { marketplace: 'prom' }, '1000', ['Решту вже сплачено', 'Решту ще винен']],
  ['more', {}, '1300', []],
  ['more, and the buyer has another order', JOINABLE, '2400', ['Це й за #7', 'Така ціна']],
])('the carrier is to collect %s: only the seller knows why', (_, known, collected, asked, likely) => {
  const order = { ...OWN, ...known } as OrderDetail
  const { options, answer } = sumQuestion(order, { collected })
  expect(options.map(([, text]) => text)).toEqual(asked)
  expect(answer).toBe(likely)
  expect(isSumClear(order, { collected })).toBe(asked.length === 0 || likely !== undefined)
  expect(isSumClear(order, { collected, meaning: 'price' })).toBe(true)
})

test('a sum that nobody can read is asked for again', () => {
  expect(isSumClear(OWN as OrderDetail, { collected: 'багато' })).toBe(false)
})
