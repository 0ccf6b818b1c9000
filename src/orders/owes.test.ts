import { expect, test } from 'vitest'
import type { OrderDetail } from './order'
import { newParcel, owes } from './owes'

const order = (more: Partial<OrderDetail>) =>
  ({ marketplace: 'manual', status: 'received', delivery_status: null, amount_total: 1000, ...more }) as OrderDetail
const BY_TRANSFER = { payment_option_name: 'Переказ на рахунок', payment_status: 'unpaid' } as const
const AT_THE_DOOR = { payment_option_name: 'Накладений платіж', payment_status: '' } as const
const parcel = (category: string) => ({ delivery_status: { category } })

test.each<[what: string, Partial<OrderDetail>, owed: Partial<ReturnType<typeof owes>>]>([
  ['to be paid by transfer', BY_TRANSFER, { sum: 1000, askable: 1000, isLate: true }],
  ['a part of it has come', { ...BY_TRANSFER, prepaid: 300 }, { sum: 700, askable: 700, isLate: true }],
  ['all has come in parts', { ...BY_TRANSFER, prepaid: 1000 }, { isPaid: true, sum: 0, isLate: false }],
  ['cancelled', { ...BY_TRANSFER, status: 'canceled' }, { sum: 0, askable: 0, isLate: false }],
  ['sent back', { ...BY_TRANSFER, customer_return_state: 'received' }, { sum: 0, askable: 0, isLate: false }],
  ['refused', { ...BY_TRANSFER, ...parcel('refused') }, { sum: 0, askable: 1000, isLate: false }],
  ['to be paid at the door', AT_THE_DOOR, { sum: 1000, askable: 1000, isLate: false }],
  ['on its way to be paid', { ...AT_THE_DOOR, ...parcel('in_transit') }, { sum: 1000, askable: 0, isLate: false }],
  [
    'on its way to be paid in part',
    { ...AT_THE_DOOR, ...parcel('arrived'), collected_on_delivery: 700 },
    { sum: 1000, askable: 300, isLate: false },
  ],
  ['taken at the door', { ...AT_THE_DOOR, ...parcel('delivered') }, { sum: 0, askable: 0, isLate: false }],
  [
    'taken for less',
    { ...AT_THE_DOOR, ...parcel('delivered'), payment_status: 'unpaid', collected_short: true, paid_to_carrier: 700 },
    { sum: 300, askable: 300, isLate: true },
  ],
  // Some servers call it so until the carrier has paid.
  ['not paid at the door yet', { ...AT_THE_DOOR, payment_status: 'unpaid' }, { sum: 1000, isLate: false }],
])('what the buyer owes: %s', (_, more, owed) => {
  const told = owes(order(more))
  expect(told).toMatchObject(owed)
  expect(told.askable > 0).toBe(told.refusal === null)
})

test('money that nobody has credited is told before he is asked again', () => {
  const known = order({ ...BY_TRANSFER, uncredited: 995 })
  expect(owes(known)).toMatchObject({ isDue: true, isLate: false, doubt: expect.stringMatching(/незараховані 995/) })
})

test('a parcel that is sent once more collects as the first one did, or leaves unpaid', () => {
  const back = { ...parcel('returned'), customer_return_state: 'received' }
  expect(newParcel(order({ ...AT_THE_DOOR, ...back }))).toMatchObject({ collects: 1000, isUnpaid: false })
  expect(newParcel(order({ ...BY_TRANSFER, ...back }))).toMatchObject({ collects: 0, isUnpaid: true })
})
