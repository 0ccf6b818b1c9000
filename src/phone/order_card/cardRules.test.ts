import { expect, test } from 'vitest'
import { dialLink } from '@/crm/foundBuyer'
import type { FiscalReceiptRecord } from '@/orders/order'
import { receiptsOf } from '@/payments/receipts'
import {
  type CardOrder,
  type CardState,
  cardMoreEntries,
  labelCarrierOf,
  normalizeBuyerPhone,
  otherOrdersText,
  primaryCardAction,
  shippingOf,
} from './cardRules'

const SHOP = {
  legal_name: 'ФОП Коваль',
  iban: `ua${'1'.repeat(27)}`,
  edrpou: '1234567890',
  has_requisites: true,
  prom_pay_receipt_by_prom: true,
}
const state = (order: Partial<CardOrder>, rest: Partial<CardState> = {}): CardState => ({
  order: { marketplace: 'prom', status: 'pending', ttn: '', amount_total: 500, ...order } as CardOrder,
  receipts: receiptsOf({ fiscal: null, fiscal_prepay: null }),
  hasLabel: Boolean(order.ttn),
  may: () => true,
  ...rest,
})
const withReceipt = (fiscal: FiscalReceiptRecord) => ({ receipts: receiptsOf({ fiscal, fiscal_prepay: null }) })
const NO_RIGHTS = { may: () => false }

test.each([
  ['Прийняти + ТТН', state({ marketplace: 'rozetka', status: 1 })],
  ['Виписати ТТН', state({ marketplace: 'rozetka', status: 26 })],
  ['Виписати ТТН Укрпошта', state({ delivery_service_name: 'Укрпошта' })],
  ['Відкрити у Prom', state({ delivery_provider: 'Магазини Rozetka' }, NO_RIGHTS)],
  // Its buyer shows once it is accepted.
  ['Прийняти або скасувати', state({ marketplace: 'epicentr', status: 'new', phone: '' })],
  ['Видати чек', state({ ttn: '1' })],
  [undefined, state({ ttn: '1' }, withReceipt({ fiscal_code: '7' }))],
  ['Перевиписати чек', state({ ttn: '1' }, withReceipt({ fiscal_code: '7', amount: 400 }))],
  ['Чек повернення', state({ ttn: '1', customer_return_state: 'received' }, withReceipt({ fiscal_code: '7' }))],
  [undefined, state({ ttn: '1', delivery_status: { category: 'returned' } })],
  // Prom issues it.
  [undefined, state({ ttn: '1', payment_option_name: 'Пром-оплата' }, { shop: SHOP })],
  // It would sell once more.
  [undefined, state({ ttn: '1' }, withReceipt({ returned: true }))],
  [undefined, state({ ttn: '1' }, withReceipt({ external: true }))],
  [undefined, state({ ttn: '1', has_fiscal_external: true })],
  [undefined, state({ ttn: '1' }, NO_RIGHTS)],
  [undefined, state({}, NO_RIGHTS)],
  [undefined, state({ status: 'canceled' })],
  ['Видати чек', state({ marketplace: 'pos', status: 'delivered' })],
  [undefined, state({ marketplace: 'epicentr', delivery_provider: 'Міст-Епіцентр' })],
  [undefined, state({ marketplace: 'epicentr', delivery_service_name: 'Міст-Епіцентр' })],
  [undefined, state({ delivery_provider: 'Meest ПОШТА' })],
  [undefined, state({ marketplace: 'rozetka', status: 26, delivery_provider: 'Meest ПОШТА', delivery_service_id: 5 })],
  [undefined, state({ marketplace: 'horoshop', delivery_provider: 'ROZETKA Delivery' })],
  [
    undefined,
    state(
      { ttn: '20451234567890', delivery_status: { category: 'refused' } as CardOrder['delivery_status'] },
      { receipts: receiptsOf({ fiscal: null, fiscal_prepay: { receipt_id: '1', amount: 200 } }) },
    ),
  ],
])('the large button: %s', (label, card) => expect(primaryCardAction(card)?.label).toBe(label))

test.each([
  [true, { marketplace: 'prom', delivery_provider: 'Нова Пошта' }],
  [true, { marketplace: 'rozetka', delivery_provider: 'Нова Пошта', delivery_service_id: 5 }],
  [false, { marketplace: 'rozetka', delivery_provider: 'Магазини Rozetka', delivery_service_id: 1 }],
  [false, { marketplace: 'prom', delivery_provider: 'Укрпошта' }],
])('Nova Poshta may carry it: %j, %j', (isByNovaPoshta, order) =>
  expect(shippingOf(state(order).order).isByNovaPoshta).toBe(isByNovaPoshta),
)

test.each([
  ['form fiscal paylink req reqViber prepay status prom', state({}, { shop: SHOP })],
  [
    'print status prom remove',
    state({ ttn: '1', payment_status: 'paid' }, { shop: SHOP, ...withReceipt({ returned: true }) }),
  ],
  ['form fiscal prepay status return', state({ marketplace: 'kasta', is_returning: true, stock_deducted: true })],
  [
    'form fiscal prepay status',
    state({
      marketplace: 'kasta',
      is_returning: true,
      stock_deducted: true,
      customer_return: { state: 'waiting' } as CardOrder['customer_return'],
    }),
  ],
  ['ukrposhta form fiscal prepay status', state({ marketplace: 'manual' }, { mayGoByUkrposhta: true })],
  // His goods came back, and go to him once more.
  ['form fiscal status', state({ marketplace: 'manual', status: 'delivered', customer_return_state: 'received' })],
  ['fiscal status', state({ marketplace: 'manual', status: 'canceled' }, { mayGoByUkrposhta: true })],
  ['paylink reqViber prom', state({}, { shop: SHOP, ...NO_RIGHTS })],
  // All of it has come in advance, though the marketplace doesn't call the order paid.
  ['prom', state({ amount_total: 500, prepaid: 500 }, { shop: SHOP, ...NO_RIGHTS })],
  ['prom', state({ ttn: '1', is_returning: true, stock_deducted: true }, NO_RIGHTS)],
])('further actions: %s', (keys, card) =>
  expect(
    cardMoreEntries(card)
      .map(({ key }) => key)
      .join(' '),
  ).toBe(keys),
)

test.each([
  ['впишіть цю суму в «Ще» → «Виписати вручну»', { payment_kind: 'cod' }],
  // Its form collects nothing, or is another carrier's.
  ['складають на компʼютері', { payment_status: 'paid' }],
  ['складають на компʼютері', { payment_kind: 'cod', delivery_provider: 'Укрпошта' }],
])('one parcel for two orders: %s', (way, order) => {
  const joinable = [{ id: 7, order_id: '7', local_no: null, collects: 400 }]
  expect(otherOrdersText(state({ ...order, joinable } as Partial<CardOrder>))).toContain(way)
})

test.each([
  ['nova_poshta', { ttn: '20450912340000' }],
  ['rozetka_delivery', { ttn: 'RMP-1', ttn_delivery_type: 'rozetka_delivery' }],
  // Typed in by hand, it is kept as Nova Poshta's.
  ['rozetka_delivery', { marketplace: 'rozetka', ttn: 'RMP-123456789', ttn_delivery_type: 'nova_poshta' }],
  ['meest', { ttn: 'MR1', ttn_delivery_type: 'meest', raw: { meest_state: { parcel_id: '7', barcode: 'MR1' } } }],
  ['ukrposhta', { ttn: '0500', delivery_provider: 'Укрпошта', raw: { ukrposhta_state: { uuid: 'u' } } }],
  // Typed in by hand: Nova Poshta would say that it does not know them.
  [null, { ttn: 'MR2', ttn_delivery_type: 'meest', raw: { meest_state: { parcel_id: '7', barcode: 'MR1' } } }],
  [null, { ttn: '0500', delivery_provider: 'Укрпошта' }],
  [null, { ttn: 'KUR-17', delivery_provider: 'Самовивіз', ttn_delivery_type: 'nova_poshta' }],
])('the label is printed by %s', (carrier, order) =>
  expect(labelCarrierOf(state(order as Partial<CardOrder>).order)).toBe(carrier),
)

test.each([
  ['(067) 123-45-67', '+380671234567'],
  ['380671234567', '+380671234567'],
  ['12345', null],
  ['', null],
])('the phone %j for a messenger', (phone, number) => expect(normalizeBuyerPhone(phone)).toBe(number))

test.each([
  ['067 123-45-67, 050 111-22-33', 'tel:+380671234567'],
  ['102', 'tel:102'],
])('a tap on the phone %s dials %s', (phone, link) => expect(dialLink(phone)).toBe(link))
