import { expect, test, vi } from 'vitest'
import { readCard } from './stockData'

const row = (product_id: number) => ({ sku: `A1-${product_id}`, variations: [{ marketplace: 'prom', product_id }] })

test.each([
  [7, 7],
  [230, 230],
  [999, undefined],
])('card %i among the 250 rows that a short article finds', async (product_id, found) => {
  const rows = Array.from({ length: 250 }, (_, index) => row(index))
  vi.stubGlobal('window', {})
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', async (address: string) => {
    const query = new URL(address, 'http://shop.test').searchParams
    const [page, size] = [Number(query.get('page') ?? 1), Number(query.get('page_size'))]
    return Response.json({ items: rows.slice((page - 1) * size, page * size), total: rows.length })
  })
  expect((await readCard('A1', { marketplace: 'prom', product_id }))?.product_id).toBe(found)
})
