import { expect, test } from 'vitest'
import type { OrderDetail } from '@/orders/order'
import { type MeestForm, meestRequest, ownBranch, startForm } from './form'

const ORDER = {
  id: 7,
  amount_total: 1000,
  prepaid: 0,
  payment_kind: 'online',
  payment_option_name: 'Пром-оплата',
  client_first_name: 'Іван',
  client_last_name: 'Покупець',
  phone: '+380501112233',
  raw: {},
} as OrderDetail

test.each([
  [{}, { name: 'Покупець Іван', phone: '+380501112233', weight: '1', declared: '1000', isCollected: false }],
  [
    { payment_kind: 'cod', prepaid: 200 },
    { isCollected: true, collected: '800' },
  ],
  [
    { payment_kind: '', payment_option_name: 'cashondelivery', prepaid: 1200 },
    { isCollected: false, collected: '' },
  ],
  [
    { payment_kind: 'cod', payment_status: 'paid' },
    { isCollected: false, collected: '' },
  ],
  [{ amount_total: 999.99, prepaid: 100.1 }, { collected: '899.89' }],
  [
    { recipient_first_name: 'Оля', recipient_last_name: 'Інша', recipient_phone: '0977' },
    { name: 'Інша Оля', phone: '0977' },
  ],
])('an order with %j starts with %j', (change, form) => {
  expect(startForm({ ...ORDER, ...change } as OrderDetail)).toMatchObject(form)
})

test.each([
  [{}, { branch_id: null, weight: 1, declared_price: 1000, cod: false, cod_amount: null, receiver_pays: true }],
  [
    { weight: '0,5', declared: '1200,50' },
    { weight: 0.5, declared_price: 1200.5 },
  ],
  [
    { weight: '0', declared: '' },
    { weight: 1, declared_price: null },
  ],
  [
    { isCollected: false, collected: '500' },
    { cod: false, cod_amount: null },
  ],
  [
    { isCollected: true, collected: '1 500,50' },
    { cod: true, cod_amount: 1500.5 },
  ],
  [
    { isCollected: true, collected: '' },
    { cod: true, cod_amount: null },
  ],
  [
    { branch: { id: 'meest-1-26', label: 'Київ' }, name: ' Інша Оля ' },
    { branch_id: 'meest-1-26', recipient_name: 'Інша Оля' },
  ],
])('the form with %j asks for %j', (change: Partial<MeestForm>, request) => {
  expect(meestRequest(ORDER, { ...startForm(ORDER), ...change })).toMatchObject(request)
})

test.each([
  [{ provider: 'meest_express', recipient_warehouse_id: 'a' }, 'a'],
  [{ provider: 'meest_express', recipient_address: { warehouse_id: 'b' } }, 'b'],
  [{ provider: 'nova_poshta', recipient_warehouse_id: 'a' }, ''],
])('of %j the branch is «%s»', (delivery_provider_data, branch) => {
  expect(ownBranch({ raw: { delivery_provider_data } })).toBe(branch)
})
