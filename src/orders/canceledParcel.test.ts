import { expect, test } from 'vitest'
import { canceledParcelText, deletedParcelText } from './canceledParcel'
import type { OrderDetail } from './order'

const PRINTED = { ttn: '20450000000001', ttn_printed: true, packed_at: '2026-12-15T09:00:00Z' }

test.each([
  ['not packed yet', { ...PRINTED, ttn_printed: false, packed_at: null }, 'ТТН ще чинна', null],
  ['among those to be taken', PRINTED, 'вийміть посилку', 'вийміть її'],
  ['packed without a waybill', { ...PRINTED, ttn: '' }, null, 'вийміть її'],
  ['fetched by its buyer', { ...PRINTED, ttn: '', status: 'delivered' }, null, null],
  ['cancelled since', { ...PRINTED, ttn: '', status: 'canceled', return_state: 'handed_over' }, null, null],
  ['on its way', { ...PRINTED, delivery_status: { category: 'in_transit' } }, null, null],
])('what is to be done with the box of an order that goes: %s', (_, order, canceled, deleted) => {
  expect(canceledParcelText(order as OrderDetail)).toEqual(canceled && expect.stringContaining(canceled))
  expect(deletedParcelText(order as OrderDetail)).toEqual(deleted && expect.stringContaining(deleted))
})
