import { expect, test, vi } from 'vitest'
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
