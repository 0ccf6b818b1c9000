import { expect, test, vi } from 'vitest'
import { previewPriceFile } from './priceFileData'

test('a field whose column is null has none', async () => {
  vi.stubGlobal('window', {})
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', async () => Response.json({ mapping: { name: 0, sku: null } }))
  const choices = { markup: '30', roundMode: '9', usesRrp: true, mapping: null }
  expect((await previewPriceFile(new File([], 'price.xlsx'), choices)).mapping).toEqual({ name: 0 })
})
