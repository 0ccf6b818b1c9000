import { expect, test } from 'vitest'
import type { OrderDetail } from '@/orders/order'
import { collectedOn, collectsMoney, parcelOf, startingFields } from './waybillForm'

const order = (known: Partial<OrderDetail>) =>
  ({ client_first_name: 'Іван', phone: '0671112233', amount_total: 1000.4, prepaid: 0, ...known }) as OrderDetail

test.each([
  [{ payment_option_name: 'Післяплата' }, true, '1000'],
  [{ payment_option_name: 'msp_cashondelivery', prepaid: 200 }, true, '800'],
  [{ payment_option_name: 'cod', prepaid: 1000.4 }, false, ''],
  [{ payment_option_name: 'liqpay' }, false, ''],
])('what the carrier collects: %j', (known, collects, sum) => {
  expect([collectsMoney(order(known)), startingFields(order(known)).collected]).toEqual([collects, sum])
})

test('a typed sum is not collected from a buyer who has paid meanwhile', () => {
  const collected = (payment_option_name: string, payment_status: 'paid' | 'unpaid') =>
    collectedOn(order({ payment_option_name, payment_status }), { collected: '500' })
  expect([collected('cod', 'unpaid'), collected('cod', 'paid')]).toEqual([500, 0])
  expect([collected('liqpay', 'unpaid'), collected('liqpay', 'paid')]).toEqual([500, 0])
})

test('a named recipient brings the own phone', () => {
  const gift = order({ recipient_first_name: 'Ольга', recipient_phone: '0509998877' })
  expect(startingFields(gift)).toMatchObject({ name: 'Ольга', phone: '0509998877' })
})

test.each([
  ['1000', '100', '1', true],
  ['1000.5', '1', '1', false],
  ['0,5', '101', '1', false],
  ['0.5', '1', '', false],
])('a parcel of %s kg, %s seats, worth %j', (weight, seats, cost, isTaken) =>
  expect(parcelOf(weight, { seats, cost }) !== null).toBe(isTaken),
)
