import { expect, test } from 'vitest'
import type { KnownOrderRef } from '../order'
import {
  bulkStatusText,
  countedNames,
  extractNotFoundCodes,
  isBulkNpEligible,
  ordersByReason,
  printableTtns,
  printGroups,
} from './bulkRules'

const ORDER = {
  marketplace: 'prom',
  ttn: '',
  is_canceled: false,
  delivery_service_name: '',
  delivery_provider: '',
  delivery_service_id: null,
}
test.each([
  [{ delivery_provider: 'Нова Пошта' }, true],
  [{ delivery_service_name: 'Поштомат' }, true],
  [{ delivery_provider: 'self NP' }, true],
  [{ delivery_provider: 'npc' }, false],
  [{}, false],
  [{ delivery_provider: 'Нова Пошта або Укрпочта' }, false],
  [{ delivery_service_name: 'Meest', delivery_provider: 'Нова Пошта' }, false],
  [{ delivery_provider: 'Нова Пошта', ttn: '20450000000000' }, false],
  [{ delivery_provider: 'Нова Пошта', is_canceled: true }, false],
  [{ delivery_provider: 'Нова Пошта', marketplace: 'kasta' }, false],
  [{ marketplace: 'rozetka', delivery_service_id: 5 }, true],
  [{ marketplace: 'rozetka', delivery_service_id: 1 }, false],
  [{ marketplace: 'rozetka', delivery_provider: 'Магазини ROZETKA', delivery_service_id: 5 }, false],
])('a waybill of Nova Poshta for %o in bulk: %s', (change, fits) => {
  expect(isBulkNpEligible({ ...ORDER, ...change })).toBe(fits)
})

test.each([
  ['ТТН не знайдено: rmp-1234, NOT FOUND :: PRM-77', ['RMP-1234', 'PRM-77']],
  [{ errors: ['Накладну не знайдено: 20451', 'не знайдено: 20451'] }, ['20451']],
  ['не знайдено: ABC', []],
  [undefined, []],
])('codes that %o calls unknown', (error, codes) => {
  expect(extractNotFoundCodes(error)).toEqual(codes)
})

const ref = (id: number, ttn: string, shop_id: number, delivery_provider: string): KnownOrderRef => ({
  id,
  ttn,
  shop_id,
  delivery_provider,
  marketplace: 'rozetka',
})
test('labels go to Nova Poshta together, to Rozetka by shop, and to other carriers one by one', () => {
  const orders = [
    ref(1, 'RMP-1111', 7, 'Rozetka Delivery'),
    ref(2, '20450000000001', 7, 'Нова Пошта'),
    ref(3, 'RMP-2222', 8, 'Rozetka Delivery'),
    ref(4, '0500000000001', 7, 'Укрпошта'),
    ref(5, 'MR7529004176', 7, 'Meest ПОШТА'),
    ref(6, '20450000000001', 8, 'Нова Пошта'),
    ref(7, 'RMP-3333', 7, 'Rozetka Delivery'),
  ]
  const calledOff = { ...ref(8, '20450000000002', 7, 'Нова Пошта'), is_canceled: true, stock_deducted: false }
  const ttns = printableTtns([...orders, calledOff])
  expect(ttns).toEqual(['RMP-1111', '20450000000001', 'RMP-2222', '0500000000001', 'MR7529004176', 'RMP-3333'])
  expect(printGroups([...ttns, '59000000000001'], (ttn) => orders.find((one) => one.ttn === ttn))).toEqual({
    groups: [
      { shopId: null, ttns: ['20450000000001'] },
      { shopId: 7, ttns: ['RMP-1111', 'RMP-3333'] },
      { shopId: 8, ttns: ['RMP-2222'] },
    ],
    alone: [orders[3], orders[4]],
    unknown: ['59000000000001'],
  })
})

test('refused orders stand together by their reason', () => {
  const orders = [
    { id: 1, order_id: '81', local_no: 5 },
    { id: 2, order_id: '82', local_no: null },
  ]
  const errors = [1, 2, 3].map((id) => ({ id, error: id === 2 ? 'Немає права' : 'Вже виконано' }))
  expect(ordersByReason(errors, orders)).toBe('№5, #3 — Вже виконано\n#82 — Немає права')
})

test('whoever gets several parcels is named first', () => {
  expect(countedNames(['Олена Ткач', 'Андрій Мельник', 'Андрій Мельник'])).toBe('Андрій Мельник (2), Олена Ткач')
})

test('what a bulk change of status has done', () => {
  expect(bulkStatusText({ ok: 5, total: 5, failed: 0, skipped: 0 })).toBe('5 з 5 оновлено')
  expect(bulkStatusText({ ok: 3, total: 5, failed: 1, skipped: 1 })).toBe('3 з 5 оновлено, помилок: 1, пропущено: 1')
})
