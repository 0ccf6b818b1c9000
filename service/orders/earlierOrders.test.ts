import { expect, test } from 'vitest'
import { renewOrders } from './earlierOrders'
import type { OrderFacts } from './orderFacts'
import { cameBy, overpaidFor } from './orderMoney'
import { NO_WAYBILL } from './orderParcels'

const at = '2026-12-01T10:00:00.000Z'
const DELIVERED = { ...NO_WAYBILL, ttn: '20450000000001', parcel: { category: 'delivered', label: '' } }
const SENT = { ...NO_WAYBILL, ttn: '20450000000002', parcel: { category: 'in_transit', label: '' } }
const REFUSED = { ...NO_WAYBILL, ttn: '20450000000003', parcel: { category: 'returned', label: '' } }
const MADE = { ...NO_WAYBILL, ttn: '20450000000004', parcel: { category: 'created', label: '' } }
const PAID = { payment_status: 'paid', payment_reconciled: true }
const RETURN = { state: 'waiting', ttn: null, carrier: null, np_status: null, reason: null, received_at: null }
const STORED = {
  ...{ id: 1, date_modified: at, amount_total: 1200, payment_option_name: 'cod', delivery_provider: 'Нова Пошта' },
  ...{ payment_status: '', payment_reconciled: false, prepaid: 0, fiscal: null, fiscal_prepay: null },
  ...{ ...NO_WAYBILL, delivery_cost: null, stock_deducted: true, stock_returned_manually_at: null },
  ...{ return_state: null, customer_return: null, lines: [] },
}

interface Told {
  told?: number
  collected?: number
  /** Of how many parcels the goods are out of the stock. */
  away: number
  customer_return?: object
  prepaid?: number
}
test.each<[what: string, known: object, told: Told]>([
  ['a prepayment that was typed', { prepaid: 200, prepaid_told: 200 }, { told: 200, away: 1 }],
  ['paid in part to the carrier', { ...DELIVERED, payment_status: 'unpaid', paid_to_carrier: 1100 }, { away: 1 }],
  [
    'a receipt that alone tells of the prepayment',
    { ...PAID, ...DELIVERED, fiscal_prepay: { amount: 200 } },
    { told: 200, collected: 1000, away: 1, prepaid: 200 },
  ],
  [
    'an exchange begun',
    { ...PAID, customer_return: RETURN, parcel_taken_off: DELIVERED },
    { collected: 1200, away: 1 },
  ],
  [
    'an exchange on its way',
    {
      ...{ ...PAID, ...SENT, customer_return: { ...RETURN, is_replaced: true } },
      before_resending: { stock_deducted: true, parcel_taken_off: DELIVERED },
    },
    { collected: 1200, away: 2, customer_return: RETURN },
  ],
  [
    'an exchange on its way, after a first try was refused',
    {
      ...{
        ...PAID,
        ...SENT,
        customer_return: { ...RETURN, is_replaced: true },
        refused_parcels: { [REFUSED.ttn]: 90 },
      },
      before_resending: { stock_deducted: true, parcel_taken_off: REFUSED },
    },
    { away: 2, customer_return: RETURN },
  ],
  ['sent again after a refusal', { ...SENT, refused_parcels: { [REFUSED.ttn]: 90 } }, { away: 1 }],
])('an order of an earlier version tells the same: %s', (_, known, { told = 0, collected, away, ...others }) => {
  const stored = { ...STORED, ...known }
  const [order = expect.fail()] = renewOrders([stored], () => []) as OrderFacts[]
  const same = Object.entries(stored).filter(([field]) => field in order)
  expect(order).toMatchObject({ ...Object.fromEntries(same), ...others })
  expect(cameBy(order, 'typed', 'receipt')).toBe(told)
  if (collected !== undefined) expect(cameBy(order, 'carrier')).toBe(collected)
  expect(order.parcels.filter(({ stock_deducted }) => stock_deducted)).toHaveLength(away)
})

test.each<
  [what: string, known: object, transfer: { amount: number; surplus?: number }, cards: number[], tooMuch?: number]
>([
  ['all came at once, beside a receipt for a part', { fiscal_prepay: { amount: 200 } }, { amount: 1200 }, []],
  ['what had come by card went back before', {}, { amount: 1200 }, [1200]],
  ['the bank has told of more', {}, { amount: 1300, surplus: 100 }, [], 100],
])(
  'a paid order of an earlier version has got no more than it said: %s',
  (_, known, { amount, surplus }, cards, tooMuch) => {
    const transfer = { id: 'mono-1', amount, at, paid: { order: 1, is_full: true, surplus } }
    const invoices = cards.map((sum, id) => ({ id, order: 1, provider: 'liqpay', amount: sum, paid_at: at }))
    const stored = { ...STORED, ...PAID, ...known }
    const [order = expect.fail()] = renewOrders([stored], (kind) =>
      kind === 'invoice' ? invoices : [transfer],
    ) as OrderFacts[]
    expect(order.payment_status).toBe('paid')
    expect(overpaidFor(order)).toBe(tooMuch)
  },
)

const OWN = { marketplace: 'manual', price: 1200 }
const TYPED = { sum: 1000, owed: 1200, price: 1000 }
test.each<[what: string, known: object, sent: object, price: number]>([
  ['on its way', {}, SENT, 1000],
  ['delivered', { ...PAID, amount_total: 1000 }, DELIVERED, 1000],
  ['refused', {}, REFUSED, 1200],
  [
    'not sent yet, and paid',
    { amount_total: 1000, money: [{ by: 'marked', sum: 1000, at }] },
    { ...MADE, collected: 0 },
    1000,
  ],
  [
    'on its way, and the rest had come in advance',
    { money: [{ by: 'typed', sum: 200, at }], prepaid: 200 },
    SENT,
    1200,
  ],
])('what was typed for a parcel is the price of its order: %s', (_, known, sent, price) => {
  const collected = 'collected' in sent && sent.collected === 0 ? 0 : 1000
  const parcels = [{ ...sent, collected, typed: TYPED, stock_deducted: true }]
  const money = 'payment_status' in known ? [{ by: 'carrier', sum: 1000, at }] : []
  const stored = { ...STORED, ...OWN, ...sent, money, parcels, ...known }
  const renewed = renewOrders([stored], () => []) as OrderFacts[]
  expect(renewed[0]).toMatchObject({ amount_total: price, price: 1200, collected })
  expect(renewOrders(renewed, () => [])).toBe(renewed)
})

test.each([
  ['on its way', SENT, 'manual', 1200, 1100],
  ['delivered', { ...DELIVERED, ...PAID }, 'manual', 1100, 1100],
  ['of a marketplace', SENT, 'prom', 1200, 1200],
])('what a parcel collects stood with its waybill: %s', (_, parcel, marketplace, amount_total, price) => {
  const waybill = { id: parcel.ttn, collected: 1100 }
  const stored = { ...STORED, ...parcel, marketplace, amount_total }
  const [order] = renewOrders([stored], (kind) => (kind === 'npWaybill' ? [waybill] : [])) as OrderFacts[]
  expect(order).toMatchObject({ amount_total: price, collected: 1100 })
})

test('an order costs what the invoice of its firm asks for, also where that is older', () => {
  const lines = [{ name: 'Кружка', quantity: 2, price: 600, unit_cost: null }]
  const stored = { ...STORED, marketplace: 'manual', price: 1200, money: [], parcels: [NO_WAYBILL], lines }
  const content = { items: [{ name: 'Кружка', qty: 2, price: 600 }], discount: 100 }
  const invoice = { id: 7, provider: 'b2b', order: 1, amount: 1100, order_total: 1200, content }
  const read = (kind: string) => (kind === 'invoice' ? [invoice] : [])
  const renewed = renewOrders([stored], read)
  expect(renewed[0]).toMatchObject({ amount_total: 1100 })
  expect(renewOrders(renewed, read)).toBe(renewed)
  // What is issued since has changed the price by itself, and may have been unable to.
  const reset = renewed.map((order) => ({ ...order, price: 1200, amount_total: 1200 }))
  expect(renewOrders(reset, read)).toBe(reset)
})
