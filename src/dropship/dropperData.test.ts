import { afterEach, expect, test, vi } from 'vitest'
import {
  type DropPageData,
  type DropperBalanceRow,
  type DropperLinkRecord,
  type DropperOrderRecord,
  type DropRecipient,
  payableSum,
} from './dropper'
import { confirmDropperOrder, deleteDropperLink, payDropper, removeDropperOrder } from './dropperData'
import { placeDropOrder } from './page/dropData'

const balance = { link_id: 7, balance: 500, requested: 200, pending: 0 } as DropperBalanceRow
const pay = () => payDropper(balance, { amount: 300, note: '', payout_id: null })
const balanceIs = (change: object) => ({ items: [{ ...balance, ...change }] })

const order = { id: 9, status: 'awaiting_payment', ttn_number: null, owner_confirmed: false } as DropperOrderRecord
const orderIs = (change: object) => ({ orders: [{ ...order, ...change }] })
const confirmed = orderIs({ status: 'ttn_created', ttn_number: '20450000111122', owner_confirmed: true })

const link = { id: 7, token: 'token', orders_count: 0 } as DropperLinkRecord
const removeLink = () => deleteDropperLink(link)

const page = { ship_mode: 'seller', items: [{ sku: 'CUP', price: 200 }] } as DropPageData
const buyer = { cod_amount: 350 } as DropRecipient
const sell = () => placeDropOrder('token', page, { ...buyer, items: [{ sku: 'CUP', qty: 1 }] })
const priceIs = (price: number) => ({ ...page, items: [{ sku: 'CUP', price, qty: 3 }] })

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['a payout that a colleague has just booked is not booked again', pay, balanceIs({ balance: 0 }), 'Ми винні: було'],
  ['a request that the dropper has just made is told first', pay, balanceIs({ requested: 500 }), 'Просить виплату'],
  ['parcels that are on their way stop no payout', pay, balanceIs({ pending: 90 }), null],
  [
    'an order whose waybill a colleague has just had made gets no second one',
    () => confirmDropperOrder('token', order),
    confirmed,
    'тепер «ТТН 20450000111122',
  ],
  [
    'an order that has just been sent is not deleted as one that waits',
    () => removeDropperOrder(link, order, 0),
    confirmed,
    'оплату підтверджено',
  ],
  [
    'an order is confirmed when the dropper has just said that he has paid',
    () => confirmDropperOrder('token', order),
    orderIs({ paid_reported_at: '2026-01-01T10:00:00Z' }),
    null,
  ],
  [
    'a link is not deleted with an order that has just come',
    removeLink,
    { links: [{ ...link, orders_count: 1 }] },
    '«1»',
  ],
  ['a link goes as it was seen', removeLink, { links: [link] }, null],
  ['a dropper sells nothing at a price that has just risen', sell, priceIs(300), 'на CUP: було «200'],
  ['another stock changes nothing for him', sell, priceIs(200), null],
])('%s', async (_name, act, now, told) => {
  const sent: string[] = []
  vi.stubGlobal('window', {})
  vi.stubGlobal('fetch', async (address: string, { method = 'GET' }: RequestInit) => {
    if (method !== 'GET') sent.push(address)
    return Response.json(now)
  })
  const failure = await act().then(
    () => null,
    (problem: Error) => problem.message,
  )
  if (told) expect(failure).toContain(told)
  expect(sent.length).toBe(told ? 0 : 1)
})

test.each([
  [0, 'told', []],
  [50, 'told', [{ amount: 50, note: 'Застава за видалене замовлення №9' }]],
  [50, 'lost', [{ amount: 50, note: 'Застава за видалене замовлення №9' }]],
])(
  'of a deleted order, the deposit of %d that has come is the dropper’s (answer: %s)',
  async (deposit, answer, credited) => {
    const sent: unknown[] = []
    let orders = orderIs({}).orders
    vi.stubGlobal('window', {})
    vi.stubGlobal('fetch', async (_: string, { method = 'GET', body }: RequestInit) => {
      if (method === 'POST') sent.push(JSON.parse(String(body)))
      if (method === 'DELETE') orders = []
      if (method === 'DELETE' && answer === 'lost') throw new TypeError('Failed to fetch')
      return Response.json({ orders })
    })
    await removeDropperOrder(link, order, deposit)
    expect(sent).toEqual(credited)
  },
)

test.each([
  [500, 200, 300],
  [500, 500, 0],
  [-50, 0, 0],
  [0.3, 0.1, 0.2],
])('of %d with %d asked for, %d is offered', (balance, requested, offered) =>
  expect(payableSum({ balance, requested })).toBe(offered),
)
