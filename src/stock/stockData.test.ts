import { expect, test, vi } from 'vitest'
import { isUnanswered } from '@/core/api/failures'
import { refreshes } from '@/core/api/reads'
import { receiveIncoming } from './incomingData'
import { articleOf, resolveCode, takeIntoStock } from './scanData'
import type { IncomingGoodsRecord } from './stock'
import { readCard } from './stockData'
import { saveStockMode } from './stockModeData'

vi.stubGlobal('window', {})
vi.stubGlobal('localStorage', { getItem: () => null })

const row = (product_id: number) => ({
  sku: `A1-${product_id}`,
  variations: [2, 1].map((shop_id) => ({ shop_id, marketplace: 'prom', product_id })),
})

test.each([
  [7, 7],
  [230, 230],
  [999, undefined],
])('card %i among the 250 rows that a short article finds', async (product_id, found) => {
  const rows = Array.from({ length: 250 }, (_, index) => row(index))
  vi.stubGlobal('fetch', async (address: string) => {
    const query = new URL(address, 'http://shop.test').searchParams
    const [page, size] = [Number(query.get('page') ?? 1), Number(query.get('page_size'))]
    return Response.json({ items: rows.slice((page - 1) * size, page * size), total: rows.length })
  })
  const card = await readCard('A1', { shop_id: 1, marketplace: 'prom', product_id })
  expect([card?.shop_id, card?.product_id]).toEqual([found && 1, found])
})

test.each([
  ['шд-01юЙ', 'il-01.Q'],
  ['КЛ-1', 'КЛ-1'],
  ['КЛ-2', undefined],
])('the code "%s" means the article %s', async (code, article) => {
  vi.stubGlobal('fetch', async (address: string) => {
    const sku = new URL(address, 'http://shop.test').searchParams.get('code') ?? ''
    return Response.json(['il-01.Q', 'КЛ-1', 'RK-1'].includes(sku) ? { found: true, sku } : { found: false })
  })
  expect((await resolveCode(code)).sku).toBe(article)
  expect(await articleOf(code)).toBe(article ?? code)
})

const seen = { id: 7, sku: 'A1', qty_ordered: 10, qty_received: 0 } as IncomingGoodsRecord

test('goods that a colleague has received meanwhile do not come into stock once more', async () => {
  const send = vi.fn(async (_address: string, _init?: RequestInit) => Response.json([{ ...seen, qty_received: 4 }]))
  vi.stubGlobal('fetch', send)
  await expect(receiveIncoming(seen, 10)).rejects.toThrow('лишилось 6 шт')
  expect(send).toHaveBeenCalledTimes(1)
})

test('a lost answer before anything was sent does not pass for goods that may have arrived', async () => {
  vi.stubGlobal('fetch', async () => new Response('', { status: 504 }))
  const problem = await receiveIncoming(seen, 10).catch((reason) => reason)
  expect(problem).toBeInstanceOf(Error)
  expect(isUnanswered(problem)).toBe(false)
})

test.each([
  [false, 1],
  [true, 0],
])('goods on their way that failed to come in: %s, told as taken in: %i times', async (hasFailed, times) => {
  const tell = vi.fn()
  vi.stubGlobal('window', { dispatchEvent: tell })
  vi.stubGlobal('fetch', async () => Response.json({}))
  await takeIntoStock([{ sku: 'A1', qty: 3 }], { besides: () => [], takeOff: async () => ({ hasFailed }) })
  expect(tell).toHaveBeenCalledTimes(times)
})

test('another way of keeping stock shows in its lists, also when the dialog was closed before the answer', async () => {
  vi.stubGlobal('fetch', async () => Response.json({}))
  refreshes.tell = vi.fn()
  await saveStockMode(true)
  expect(refreshes.tell).toHaveBeenCalledWith(expect.arrayContaining(['/api/master-stock', '/api/auth/me']))
})
