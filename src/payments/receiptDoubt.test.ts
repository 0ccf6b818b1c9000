import { expect, test } from 'vitest'
import type { OrderRecord } from '@/orders/order'
import { receiptDoubt } from './receipts'

test.each<[string | null, Partial<OrderRecord>]>([
  [null, { status: 'delivered' }],
  ['Замовлення скасовано.', { marketplace: 'rozetka', status: 18 }],
  ['Покупець не забрав посилку.', { delivery_status: { category: 'refused' } }],
  ['Клієнт ще не оплатив.', { payment_status: 'unpaid', payment_option_name: 'invoice' }],
  ['Клієнт ще не доплатив 50\u00a0₴.', { payment_status: 'unpaid', payment_option_name: 'invoice', prepaid: 450 }],
  ['Покупець повернув товар.', { status: 'delivered', customer_return_state: 'received' }],
  ['Чек за цю оплату пробиває Prom.', { payment_option_name: 'Пром-оплата' }],
])('before a receipt is issued it is asked: %s', (doubt, change) => {
  const order = { marketplace: 'prom', status: 'pending', ttn: '', amount_total: 500, ...change } as OrderRecord
  expect(receiptDoubt(order, { prom_pay_receipt_by_prom: true })).toBe(doubt)
})
