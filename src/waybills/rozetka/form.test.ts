import { describe, expect, test } from 'vitest'
import type { OrderDetail } from '@/orders/order'
import { knownNumber, type RzdForm, rzdRequest, startForm, usualMeasures } from './form'

const ORDER = {
  id: 7,
  amount_total: 1234.6,
  payment_option_name: 'RozetkaPay',
  payment_status: '',
  raw: {},
} as OrderDetail
const order = (change: Partial<OrderDetail>) => ({ ...ORDER, ...change })

test.each([
  [{ payment_status: 'paid', payment_option_name: 'Оплата при отриманні' }, true, '0'],
  [{ payment_status: 'unpaid' }, false, '1235'],
  [{ payment_option_name: 'Накладений платіж' }, false, '1235'],
  [{ payment_option_name: 'cashondelivery' }, false, '1235'],
  [{ payment_option_name: 'cashondelivery', prepaid: 200 }, false, '1035'],
  [{ payment_option_name: 'cashondelivery', prepaid: 1300 }, true, '0'],
  [{ payment_option_name: 'Оплата на рахунок' }, false, '1235'],
  [{}, true, '0'],
] as const)('an order with %j starts paid: %s, to collect: %s', (change, isPaid, collected) => {
  expect(startForm(order(change as Partial<OrderDetail>))).toMatchObject({ isPaid, collected, declared: '1235' })
})

test.each([
  [
    { rz_delivery_state: { ttn: 'RMP-1' }, invoices: [{ delivery_type: 'rozetka_delivery', number: 'RMP-2' }] },
    'RMP-1',
  ],
  [
    {
      invoices: [
        { delivery_type: 'nova_poshta', number: '2045' },
        { delivery_type: 'rozetka_delivery', number: 'RMP-2' },
      ],
    },
    'RMP-2',
  ],
  [{}, ''],
])('the number known from %j is «%s»', (raw, number) => {
  expect(knownNumber({ raw })).toBe(number)
})

describe('the request', () => {
  const requestOf = (change: Partial<RzdForm>, isInsured = false) =>
    rzdRequest({
      form: { ...startForm(ORDER), ...change },
      order: ORDER,
      sender: { city: 'Київ', department: 12 },
      measures: usualMeasures({ weight: 1.4, length: 20, width: 16, height: 1, volume_m3: 0.004 }),
      isInsured,
      carrier: 4,
    })

  test('carries the money as it was typed, or none when the order is paid', () => {
    expect(requestOf({ isPaid: false, collected: '1 500,50 грн' })).toMatchObject({ has_paid: false, cost: 1500.5 })
    expect(requestOf({ isPaid: true, collected: '1500' })).toMatchObject({ has_paid: true, cost: 0 })
  })
  test('takes untouched measures from the goods, and an emptied one as none', () => {
    expect(requestOf({ length: '30,5', height: '' })).toMatchObject({
      weight: 1.4,
      length: 30.5,
      width: 16,
      height: null,
    })
  })
  test('is insured for the order’s sum unless another one is named', () => {
    expect(requestOf({ declared: '' }, true)).toMatchObject({
      is_insurance_enabled: true,
      declared_insurance_cost: 1235,
    })
    expect(requestOf({ declared: '900' }, true).declared_insurance_cost).toBe(900)
    expect(requestOf({})).not.toHaveProperty('is_insurance_enabled')
  })
})
