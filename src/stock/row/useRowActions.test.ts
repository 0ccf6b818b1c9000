import { expect, test, vi } from 'vitest'
import { UNKNOWN_TEXT } from '@/core/api/useWrite'
import { onEvent } from '@/core/events'
import { releaseRows, rowsInPlace } from '../rowPlaces'
import type { MasterStockRecord } from '../stock'
import { rowActions } from './useRowActions'

const NO_ROWS = { items: [], total: 0 }

test('a piece that is written off while a typed quantity is being saved is taken from that quantity', async () => {
  const sent: unknown[] = []
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', async (address: string, { body }: { body?: string }) => {
    if (body) sent.push([address, JSON.parse(body).qty])
    return Response.json(body ? {} : NO_ROWS)
  })
  const actions = rowActions({ tell: vi.fn(), open: vi.fn(), onConflict: vi.fn() })
  actions.setStockQty('A1', 5, 9)
  await actions.adjustStockQty('A1', -1)
  await vi.waitFor(() => expect(sent).toHaveLength(2))
  expect(sent).toEqual([
    ['/api/master-stock/set', 5],
    ['/api/master-stock/set', 4],
  ])
})

test('a corrected quantity that is sent after another search brings no earlier rows into it', async () => {
  const send = vi.fn()
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', async (_address: string, { body }: { body?: string }) => {
    if (body) send()
    return Response.json(body ? {} : NO_ROWS)
  })
  const actions = rowActions({ tell: vi.fn(), open: vi.fn(), onConflict: vi.fn() })
  actions.setStockQty('A1', 50, 9)
  actions.setStockQty('A1', 5, 50)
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
  vi.stubGlobal('fetch', async (_address: string, { body }: { body?: string }) => {
    if (!body) return Response.json(NO_ROWS)
    return JSON.parse(body).sku === 'A1' ? Response.json({}, { status: 500 }) : Response.json({ new_qty: 7 })
  })
  const tell = vi.fn()
  const actions = rowActions({ tell, open: vi.fn(), onConflict: vi.fn() })
  actions.setStockQty('A1', 5, 50)
  actions.setStockQty('B2', 7, 9)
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

test.each([
  ['sold since the field was opened', 12, 8, 17, []],
  ['as it was', 12, 12, 17, [17]],
  ['sold down to what was typed', 12, 8, 8, [8]],
  ['counted by somebody since', null, 8, 17, []],
])('goods that were %s: a typed quantity is asked about, or stored', async (_, seen, now, typed, expected) => {
  const sent: number[] = []
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', async (_address: string, { body }: { body?: string }) => {
    if (body) sent.push(JSON.parse(body).qty)
    return Response.json(body ? { new_qty: typed } : { items: [{ sku: 'C3', qty: now }], total: 1 })
  })
  const [tell, onConflict] = [vi.fn(), vi.fn()]
  rowActions({ tell, open: vi.fn(), onConflict }).setStockQty('C3', typed, seen)
  await vi.waitFor(() => expect(tell.mock.calls.length + onConflict.mock.calls.length).toBe(1))
  expect(sent).toEqual(expected)
  if (expected.length === 0) expect(onConflict).toHaveBeenCalledWith({ sku: 'C3', qty: typed, seen, now })
})

test.each([[[26]], [[26, 62]]])(
  'typed quantities %j whose first answer was lost: stored, and asked about nowhere',
  async (typed) => {
    let qty = 25
    const sent: number[] = []
    const failed = vi.fn()
    vi.stubGlobal('window', new EventTarget())
    vi.stubGlobal('localStorage', { getItem: () => null })
    onEvent('toast', failed)
    vi.stubGlobal('fetch', async (_address: string, { body }: { body?: string }) => {
      if (!body) return Response.json({ items: [{ sku: 'D4', qty }], total: 1 })
      qty = JSON.parse(body).qty
      if (sent.push(qty) === 1) throw new TypeError('the answer got lost')
      return Response.json({ new_qty: qty })
    })
    const [tell, onConflict] = [vi.fn(), vi.fn()]
    const { setStockQty } = rowActions({ tell, open: vi.fn(), onConflict })
    for (const [index, one] of typed.entries()) setStockQty('D4', one, typed[index - 1] ?? 25)
    await vi.waitFor(() => expect(tell).toHaveBeenCalledOnce())
    expect(tell.mock.lastCall?.[0]).toMatchObject({ ok: true })
    expect(sent).toEqual(typed)
    expect([...onConflict.mock.calls, ...failed.mock.calls]).toEqual([])
  },
)
