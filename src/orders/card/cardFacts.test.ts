import { expect, test } from 'vitest'
import { type OrderDetail, type OrderLineRecord, type OrderRecord, orderFacts, withRow } from '../order'
import { restToPay } from '../owes'
import { itemsSummary, labelsSummary, orderAlerts, paymentSummary, restText } from './cardFacts'

const order = (more: Partial<OrderDetail> = {}) =>
  ({
    marketplace: 'prom',
    status: 'received',
    ttn: '',
    delivery_status: null,
    items: [],
    tags: [],
    ...more,
  }) as OrderDetail
const line = (more: Partial<OrderLineRecord>) => ({ quantity: 1, stock_qty: 5, ...more }) as OrderLineRecord
const NP = '20450912345678'
const UNPAID = { payment_option_name: 'Пром-оплата', payment_status: 'unpaid' } as const

test('the row only speaks for the order while it is in the same state', () => {
  const ofParcel = { ttn_printed: true, ttn_delivery_type: 'nova_poshta' }
  const row = { status: 'custom-1', status_label_uk: 'Чекає', ttn: NP, ...ofParcel } as OrderRecord
  expect(withRow(order({ status: 'custom-1', ttn: NP }), row)).toMatchObject({ status_label_uk: 'Чекає', ...ofParcel })
  expect(withRow(order({ ttn: '20450912340000' }), row)).toMatchObject({
    status_label_uk: null,
    ttn_printed: false,
    ttn_delivery_type: '',
  })
})

test.each([
  [order({ status: 'canceled' }), 'Замовлення скасовано.'],
  [order({ status: 'canceled', ttn: NP, delivery_status: { category: 'returned' } }), 'Замовлення скасовано.'],
  [order({ status: 'delivered' }), 'Замовлення виконано — нічого робити не треба.'],
  [
    order({ marketplace: 'epicentr', status: 'return_requested' }),
    'Покупець просить повернути товар. Відповідь дають у кабінеті майданчика.',
  ],
  [
    order({ status: 'delivered', payment_option_name: 'invoice', payment_status: 'unpaid' }),
    'Товар уже в покупця, а оплати ще немає.',
  ],
  [order({ ttn: NP, delivery_status: { category: 'in_transit' } }), 'Посилка їде до покупця — нічого робити не треба.'],
  [
    order({ ttn: NP, delivery_status: { category: 'arrived' } }),
    'Посилка чекає у відділенні — нагадайте покупцю забрати її.',
  ],
  [
    order({ ttn: NP, delivery_status: { category: 'in_transit' }, ...UNPAID }),
    'Посилка вже в дорозі, а оплати ще немає.',
  ],
  [
    order({ ttn: NP, delivery_status: { category: 'refused' } }),
    'Покупець відмовився від посилки — вона їде назад до вас.',
  ],
  [
    order({ ttn: NP, delivery_status: { category: 'returned' } }),
    'Посилка повернулася до вас — замовлення можна скасувати.',
  ],
  [order({ ttn: NP, ttn_printed: true }), 'ТТН надрукована — чекаємо, поки перевізник забере посилку.'],
  [
    order({ delivery_provider: 'Самовивіз' }),
    'Покупець забере товар сам, ТТН не потрібна. Коли віддасте — змініть статус.',
  ],
  [order({ ttn: 'PRM-123456' }), 'ТТН створена — чекаємо, поки перевізник забере посилку.'],
])('%o rests: %s', (record, text) => expect(restText(orderFacts(record), record)).toBe(text))

test.each([
  ['sold out', { stock_qty: 0 }, false, 1],
  ['written off already', { stock_qty: 0 }, true, 0],
  ['below zero', { stock_qty: -2 }, true, 1],
  ['no figure', { stock_qty: null }, false, 0],
])('missing goods: %s', (_, item, stock_deducted, missing) => {
  const record = order({ items: [line(item)], stock_deducted })
  expect(orderAlerts(record).missing).toBe(missing)
  const canceled = { ...record, status: 'canceled' }
  expect(orderAlerts(canceled).missing).toBe(0)
})

test('money that went back with the goods is not waited for', () => {
  const unpaid = order({ payment_option_name: 'Переказ на рахунок', payment_status: 'unpaid' })
  const returned = { ...unpaid, customer_return_state: 'received' }
  expect([unpaid, returned].map((one) => orderAlerts(one).isUnpaid)).toEqual([true, false])
})

test('collapsed sections in one line', () => {
  const packed = order({ items: [line({ quantity: 2 }), line({ quantity: 0.5 })], packed_at: '2026-01-01T00:00:00' })
  expect(itemsSummary(packed)).toBe('2.5 шт · запаковано')
  expect(paymentSummary(order(UNPAID))).toBe('Пром-оплата · очікує оплати')
  expect(labelsSummary(order({ crm_note: 'Листівка' }))).toBe('Листівка')
  expect(labelsSummary(order({ crm_note: '', tags: ['VIP', 'опт'] }))).toBe('VIP · опт')
  expect(labelsSummary(order({ tags: [] }))).toBeUndefined()
})

test.each([
  ['as much as its waybill collects', { prepaid: 200.5 }, 800],
  ['known by its receipt alone', { fiscal_prepay: { amount: 300 } }, 700],
  ['handed over', { prepaid: 200, status: 'delivered' }, 0],
  ['handed over for less', { prepaid: 200, status: 'delivered', payment_status: 'unpaid' as const }, 800],
  // Some servers say nothing of what a marketplace has taken.
  [
    'handed over, paid there',
    { payment_option_name: 'Google Pay', payment_status: '' as const, status: 'delivered' },
    0,
  ],
  ['marked as paid since', { prepaid: 200, payment_status: 'paid' as const }, 0],
  ['nothing in advance', {}, 0],
])('what is left to pay of an order of 1000, %s', (_, more, rest) => {
  expect(restToPay(order({ amount_total: 1000, ...more }))).toBe(rest)
})
