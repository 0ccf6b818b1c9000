import { expect, test } from 'vitest'
import type { OrderDetail } from '@/orders/order'
import { mayNotePrepaid, readPrepaid } from './prepayment'

const order = (category?: string, more: Partial<OrderDetail> = {}) =>
  ({
    ...{ marketplace: 'manual', status: 'received', payment_option_name: 'Накладений платіж', amount_total: 1200 },
    delivery_status: category ? { category, label: '' } : null,
    ...more,
  }) as OrderDetail
const transfer = { payment_option_name: 'Переказ на рахунок' }

test.each<[what: string, asked: OrderDetail, isOffered: boolean]>([
  ['not sent', order(), true],
  ['on its way, where the carrier takes all', order('in_transit', { collected_on_delivery: 1200 }), false],
  ['on its way, where nobody tells what the carrier takes', order('in_transit'), false],
  ['on its way, where the parcel leaves out a part', order('arrived', { collected_on_delivery: 1000 }), true],
  ['on its way, to be paid by transfer', order('in_transit', transfer), true],
  ['collected, and nobody has said that it is paid', order('delivered'), false],
  ['collected, and less has come', order('delivered', { payment_status: 'unpaid', paid_to_carrier: 1000 }), true],
  ['refused', order('refused'), false],
])('a prepayment can be noted where money may be missing: %s', (_, asked, isOffered) => {
  expect(mayNotePrepaid(asked)).toBe(isOffered)
})

test('a parcel that was made for less takes no less for the prepayment', () => {
  const asked = order('created', { collected_on_delivery: 950 })
  expect(readPrepaid('200', asked)).toMatchObject({ rest: expect.stringMatching(/950/) })
  expect(readPrepaid('400', asked)).toMatchObject({ rest: expect.stringMatching(/800/) })
})

test('on its way, no more can be noted than the parcel leaves out', () => {
  const asked = order('in_transit', { collected_on_delivery: 1000 })
  expect(readPrepaid('200', asked)).toEqual({ sum: 200, rest: expect.stringMatching(/1\s000/) })
  expect(readPrepaid('300', asked)).toEqual({
    problem: expect.stringMatching(/візьме 1\s000\sгрн: записати можна 200/),
  })
})
