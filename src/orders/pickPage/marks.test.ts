/*
 * Checks that the phone's ticks override the server's list, even a false over a packed order, and
 * which of them remain once sent.
 */
import { expect, test } from 'vitest'
import { withMarks, withoutSent } from './marks'

test('a tick counts until the server has it, and one that changed meanwhile is sent again', () => {
  const item = { id: 11, name: 'Кабель', sku: 'KBL', image: '', qty: 1, taken: false }
  const order = { id: 1, local_no: 5, ttn: '', carrier: '', mkt_label: 'Prom', qty: 1, note: '', canceled: false }
  const list = { expires_at: '', orders: [{ ...order, packed: true, items: [item] }] }
  const sent = { packed: { 1: false }, taken: { 11: true } }
  expect(withMarks(list, sent).orders[0]).toMatchObject({ packed: false, items: [{ taken: true }] })
  // Order 1 is as it was sent and drops out; item 11 has changed since, and order 2 was never
  // sent.
  const now = { packed: { 1: false, 2: true }, taken: { 11: false } }
  expect(withoutSent(now, sent)).toEqual({ packed: { 2: true }, taken: { 11: false } })
})
