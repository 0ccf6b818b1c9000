/*
 * Checks which own product a scanned code leads to. The stubbed fetch answers the resolve address
 * with an article and any other address with the whole list of stock rows, so the path through
 * readScanned runs without a server.
 */
import { expect, test, vi } from 'vitest'
import type { ManualProductRecord } from '@/catalogue/manualProduct'
import { readScanned } from './saleData'

vi.stubGlobal('window', {})
vi.stubGlobal('localStorage', { getItem: () => null })

const product = (id: number, sku: string | null) => ({ id, sku, variations: [] }) as unknown as ManualProductRecord
const products = [product(1, 'A1'), product(2, null), product(3, 'OLD')]

/** The own product that each row of the stock counts, beside a card of a marketplace. */
const ROWS = { 'A1-XL': 3, a1: 1, '#manual-2': 2, 'PROM-3': 3, 'PROM-4': null }

test.each([
  ['its own article', 'a1', 1],
  ['no article', '#manual-2', 2],
  ['the article of a card that it was joined to', 'PROM-3', 3],
  ['no own product', 'PROM-4', null],
])("a maker's barcode sells what the stock counts under %s", async (_, sku, id) => {
  vi.stubGlobal('fetch', async (address: string) => {
    if (address.startsWith('/api/scan/resolve')) return Response.json({ found: true, sku, name: 'Чашка' })
    const items = Object.entries(ROWS).map(([row, own]) => {
      // The prom card has product_id 1, the same number as own product A1. A lookup that ignored
      // the marketplace would therefore sell A1 for PROM-4, where a failure is expected.
      const cards = [
        { marketplace: 'prom', product_id: 1 },
        ...(own ? [{ marketplace: 'manual', product_id: own }] : []),
      ]
      return { sku: row, variations: cards }
    })
    return Response.json({ items, total: items.length })
  })
  // With no shop given, readScanned doesn't narrow what it found, so a single id means that
  // nothing else matched.
  const scanned = readScanned('4820000000017', products, undefined)
  if (id) expect((await scanned).map(({ product_id }) => product_id)).toEqual([id])
  else await expect(scanned).rejects.toThrow('«Чашка» немає в каталозі')
})
