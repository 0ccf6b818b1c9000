import { afterEach, expect, test, vi } from 'vitest'
import { saveBulkStatus, savePackedBulk } from './bulkWrites'

vi.hoisted(() => vi.stubGlobal('window', new EventTarget()))
afterEach(() => void vi.useRealTimers())

/** The answer is lost; a marketplace goes on with one order every two seconds, and refuses the last of them. */
function losingServer(ids: readonly number[], refused?: number) {
  const orders = new Map(ids.map((id) => [id, { id, status: 'pending', packed_at: id === 1 ? '2024-03-05' : null }]))
  vi.stubGlobal('fetch', async (address: string, { method = 'GET', body }: RequestInit = {}) => {
    if (method === 'GET') return Response.json(orders.get(Number(address.split('/').at(-1))))
    const { status } = JSON.parse(String(body))
    for (const [place, id] of ids.entries()) {
      const order = orders.get(id)
      if (!order || id === refused) continue
      if (status) setTimeout(() => Object.assign(order, { status }), place * 1_900)
      else order.packed_at = '2024-03-06'
    }
    throw new TypeError('Failed to fetch')
  })
}
const settle = async <T>(write: Promise<T>) => {
  const ended = write.catch((problem: Error) => problem)
  await vi.advanceTimersByTimeAsync(30_000)
  return ended
}
const refs = [1, 2, 3].map((id) => ({ id, shop_id: 1, marketplace: 'prom' }))

test('statuses whose answer was lost: the orders tell what was done, also while the marketplace is still at work', async () => {
  vi.useFakeTimers()
  losingServer([11, 12, 13, 14], 14)
  const result = await settle(saveBulkStatus([11, 12, 13, 14], { status: 'received' }))
  expect(result).toMatchObject({ ok: 3, total: 4, failed: 1, errors: [{ id: 14 }] })
})

test('packed orders whose answer was lost are packed; those that were packed before tell nothing of the others', async () => {
  vi.useFakeTimers()
  losingServer([1, 2, 3])
  expect(await settle(savePackedBulk(refs))).toEqual({ changed: 3 })
  losingServer([1, 2, 3], 3)
  expect(await settle(savePackedBulk(refs))).toBeInstanceOf(Error)
})
