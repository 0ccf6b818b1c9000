/*
 * Checks that money and goods are not booked twice, and the two helpers that fill in a purchase
 * price and judge typed quantities. The booking tests run the real functions against a stubbed
 * `fetch`: reads get the state a colleague left behind, and writes are noted down and counted.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { payPurchase, paySupplier, receivePurchase } from './productionData'
import { isPartTyped } from './purchases/arrived'
import { lastPrice } from './purchases/lastPrice'
import type { PurchaseOrderRecord } from './records'

const line = { id: 1, material_code: 'FAB-1', unit: 'м', qty_ordered: 10, qty_received: 0 }
const seen = { id: 7, status: 'open', debt: 500, items: [line] } as unknown as PurchaseOrderRecord
/**
 * Four of the ten metres have come in while the debt is still 500. This must stop a second receipt
 * but not a payment.
 */
const arrived = { ...seen, items: [{ ...line, qty_received: 4 }] }

afterEach(() => vi.unstubAllGlobals())

// `told` is a part of the message that stops the booking, or null where it has to go through.
test.each([
  [
    'a payment that a colleague has just booked is not booked again',
    () => payPurchase(seen),
    { ...seen, debt: 0 },
    'Борг: було',
  ],
  [
    'a delivery that a colleague has just booked is not booked again',
    () => receivePurchase(seen, []),
    arrived,
    'тепер «FAB-1 4 м»',
  ],
  ['a payment is booked while goods come in', () => payPurchase(seen), arrived, null],
  [
    'a general payment that a colleague has just booked is not booked again',
    () => paySupplier({ id: 3, paid: 0 }, { amount: 500, po_id: null }),
    { id: 3, paid: 500 },
    'Оплачено: було',
  ],
])('%s', async (_name, book, now, told) => {
  const sent: string[] = []
  vi.stubGlobal('window', {})
  // Answers each request with the state of now, so the check before a booking sees it. Anything
  // but a GET counts as a write.
  vi.stubGlobal('fetch', async (address: string, { method = 'GET' }: RequestInit) => {
    if (method !== 'GET') sent.push(address)
    return Response.json(now)
  })
  const failure = await book().then(
    () => null,
    (problem: Error) => problem.message,
  )
  if (told) expect(failure).toContain(told)
  // One write and not merely some: a second POST would fail the test as well.
  expect(sent.length).toBe(told ? 0 : 1)
})

test('a new purchase offers what the material cost last, without its delivery', () => {
  const bought = (id: number, unit_price: number) => ({ ...seen, id, items: [{ ...line, unit_price }] }) as typeof seen
  // Purchase 3 has a price of 0 and is passed over; of the other two, 260 from purchase 2 is taken
  // and not 200 from purchase 1.
  expect(lastPrice([bought(2, 260), bought(3, 0), bought(1, 200)], 'FAB-1')).toBe(260)
})

test.each([
  ['nothing typed', {}, false],
  ['all that remains', { 1: '10', 2: '2,5' }, false],
  ['a part of a line', { 1: '4', 2: '2,5' }, true],
  ['a whole line, while the other has not come', { 1: '10' }, true],
])('receiving all asks first where something else was typed: %s', (_, typed, isAsked) => {
  // What is typed is keyed by line id, and '2,5' with a comma equals 2.5. A line left empty counts
  // as different once another one is filled in.
  const open = [
    { id: 1, qty_remaining: 10 },
    { id: 2, qty_remaining: 2.5 },
  ]
  expect(isPartTyped(open, typed)).toBe(isAsked)
})
