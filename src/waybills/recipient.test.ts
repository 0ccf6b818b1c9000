import { expect, test } from 'vitest'
import type { OrderDetail } from '@/orders/order'
import { parcelAddress } from './recipient'

const buyer = { client_first_name: 'Іван', client_last_name: 'Покупець', phone: '050' }

test.each([
  [
    { ...buyer, delivery_address: 'Київ' },
    { name: 'Іван Покупець', phone: '050', address: 'Київ' },
  ],
  [
    { ...buyer, recipient_first_name: 'Оля', recipient_last_name: 'Інша', recipient_phone: '097' },
    { name: 'Оля Інша', phone: '097' },
  ],
  [
    {
      raw: {
        delivery_recipient: { first_name: 'Петро', phone: '067' },
        client: { first_name: 'Ні' },
        delivery_address: 'Львів',
      },
    },
    { name: 'Петро', phone: '067', address: 'Львів' },
  ],
  [{ raw: { client: { last_name: 'Клієнт' }, client_phone: '063' } }, { name: 'Клієнт', phone: '063', address: '' }],
  [
    { client_name: 'Пан', address: 'Суми' },
    { name: 'Пан', phone: '', address: 'Суми' },
  ],
])('the parcel of %j goes to %j', (order, address) => {
  expect(parcelAddress(order as OrderDetail)).toMatchObject(address)
})
