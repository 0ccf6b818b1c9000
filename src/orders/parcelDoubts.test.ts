import { expect, test } from 'vitest'
import type { OrderDetail } from './order'
import { parcelDoubts } from './parcelDoubts'

const PREPAID = { payment_option_name: 'Пром-оплата', payment_status: 'unpaid' } as const
const COLLECTED = { payment_option_name: 'cod', payment_status: '' } as const

test.each<[string, Partial<OrderDetail>]>([
  ['', {}],
  ['', COLLECTED],
  ['impossible', { status: 'canceled', ...PREPAID }],
  ['impossible', { marketplace: 'epicentr', status: 'new', phone: '' }],
  ['', { marketplace: 'epicentr', status: 'new' }],
  ['done', { marketplace: 'manual', status: 'delivered' }],
  ['on_its_way', { marketplace: 'kasta', status: 'SentToDelivery' }],
  ['asks_to_cancel', { asks_to_cancel: true }],
  ['twin', { twin_no: '№537' }],
  ['unpaid', PREPAID],
  ['uncredited', { ...PREPAID, uncredited: 300 }],
  ['uncredited', { ...COLLECTED, uncredited: 300 }],
  ['money_kept', { ...COLLECTED, payment_status: 'paid', customer_return_state: 'received', status: 'delivered' }],
  ['receiver', { delivery_address: 'Харків, НП 7, Оксана Мельник 050 123-45-67' }],
  ['', { delivery_address: 'Харків, НП 7, Оксана Мельник 050 123-45-67', recipient_phone: '+380501234567' }],
  ['', { delivery_address: 'Київ 02068, НП 7, тел. 067 123 45 67' }],
])('speaks against a parcel: %s', (about, change) => {
  const order = {
    marketplace: 'prom',
    status: 'received',
    ttn: '',
    phone: '380671234567',
    amount_total: 500,
    ...change,
  }
  expect(
    parcelDoubts(order as OrderDetail)
      .map((doubt) => doubt.about)
      .join(' '),
  ).toBe(about)
})
