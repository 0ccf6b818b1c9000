import { expect, test, vi } from 'vitest'
import { UNKNOWN_TEXT } from '@/core/api/useWrite'
import { onEvent } from '@/core/events'
import { releaseRows, rowsInPlace } from '../rowPlaces'
import type { MasterStockRecord } from '../stock'
import { rowActions } from './useRowActions'

test('a piece that is written off while a typed quantity is being saved is taken from that quantity', async () => {
  const sent: unknown[] = []
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', async (address: string, { body }: { body: string }) => {
    sent.push([address, JSON.parse(body).qty])
    return Response.json({})
  })
  const actions = rowActions({ tell: vi.fn(), open: vi.fn(), onConflict: vi.fn() })
  actions.setStockQty('A1', 5)
  await actions.adjustStockQty('A1', -1)
  await vi.waitFor(() => expect(sent).toHaveLength(2))
  expect(sent).toEqual([
    ['/api/master-stock/set', 5],
    ['/api/master-stock/set', 4],
  ])
})

test('a corrected quantity that is sent after another search brings no earlier rows into it', async () => {
  const send = vi.fn(async () => Response.json({}))
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', send)
  const actions = rowActions({ tell: vi.fn(), open: vi.fn(), onConflict: vi.fn() })
  actions.setStockQty('A1', 50)
  actions.setStockQty('A1', 5)
  releaseRows()
  await vi.waitFor(() => expect(send).toHaveBeenCalledTimes(2))
  const found: MasterStockRecord[] = []
  expect(rowsInPlace([{ sku: 'A1' } as MasterStockRecord], found)).toBe(found)
})

test('a refused quantity is told with its article, and apart from the news of the next one', async () => {
  const told: unknown[] = []
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', { getItem: () => null })
  onEvent('toast', ({ title }) => told.push(title))
  vi.stubGlobal('fetch', async (_address: string, { body = '{}' }: { body?: string }) =>
    JSON.parse(body).sku === 'A1' ? Response.json({}, { status: 500 }) : Response.json({ new_qty: 7 }),
  )
  const tell = vi.fn()
  const actions = rowActions({ tell, open: vi.fn(), onConflict: vi.fn() })
  actions.setStockQty('A1', 5)
  actions.setStockQty('B2', 7)
  await vi.waitFor(() => expect(told).toEqual(['A1: 5 шт']))
  await vi.waitFor(() => expect(tell).toHaveBeenCalledTimes(1))
})

test('a piece whose answer was lost is not called refused: it may have gone, and a second press would take another', async () => {
  const told: unknown[] = []
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', { getItem: () => null })
  onEvent('toast', ({ text }) => told.push(text))
  vi.stubGlobal('fetch', async () => {
    throw new TypeError('the answer got lost')
  })
  await rowActions({ tell: vi.fn(), open: vi.fn(), onConflict: vi.fn() }).adjustStockQty('A1', -1)
  expect(told).toEqual([UNKNOWN_TEXT])
})
