import { expect, test, vi } from 'vitest'
import { moveOpeningDebts } from '../accounting/accountingData'
import { importProducts, importPurchasesCsv } from './importData'

test.each([
  ['purchases', importPurchasesCsv],
  ['products', (file: File) => importProducts({ file, isBarcodeSku: false })],
  ['debts', (file: File) => moveOpeningDebts(file, '2026-05-15')],
])('a file of %s that was corrected since it was checked has to be chosen anew', async (_, send) => {
  vi.stubGlobal('window', {})
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  const unreadable = { arrayBuffer: () => Promise.reject(new DOMException('', 'NotReadableError')) }
  const file = Object.assign(new File(['sku'], 'a.csv'), { slice: () => unreadable })
  await expect(send(file)).rejects.toThrow('Оберіть його ще раз')
})
