import { at, type BodyFor } from '@/core/api/contract'
import { unlessStored } from '@/core/api/freshReads'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { fetchJsonOrNull, sendJson } from '@/core/api/requests'
import { showToast } from '@/core/events'
import { having } from '@/core/merged'
import type { SeedBatch } from './batches'
import { type ExpirySettings, shownSku } from './stock'
import './stockContract'
import { changingStock, withoutHiddenCosts } from './stockData'

const expiryAddress = (sku: string) => at('/api/master-stock/:sku/expiry', { sku })

export const useBatches = (sku: string) => withoutHiddenCosts(useRead(at('/api/batches', { sku })))
export const useExpirySettings = (sku: string) => useRead(expiryAddress(sku))

/** The change shows at once; what the server holds comes back whether it took it or not. */
export async function saveExpirySettings(sku: string, change: Partial<ExpirySettings>) {
  void setRead(expiryAddress(sku), (known) => known && { ...known, ...change })
  try {
    await sendJson('PATCH', expiryAddress(sku), change).catch(unlessStored(expiryAddress(sku), having(change)))
  } finally {
    await refreshKeys('/api/master-stock')
  }
}

export const addBatch = (batch: BodyFor<'POST', '/api/master-stock/batch'>) =>
  changingStock(sendJson('POST', '/api/master-stock/batch', batch))

export const seedBatches = (sku: string, batches: SeedBatch[]) =>
  changingStock(sendJson('POST', '/api/master-stock/seed-batches', { sku, batches, replace_existing: true }))

export const writeOffFromBatch = (id: number, qty: number, note: string | null) =>
  changingStock(sendJson('POST', at('/api/batches/:id/write-off', { id }), { qty, note }))

export const saveBatchExpiry = (id: number, expires_at: string | null) =>
  changingStock(sendJson('PATCH', at('/api/batches/:id/expiry', { id }), { expires_at }))

export const deleteBatch = (id: number) => changingStock(sendJson('DELETE', at('/api/batches/:id', { id })))

const NOTICE_MS = 12_000

/** A scanner, goods in transit and a supplier's receipt bring no dates: whoever keeps them hears which are missing. */
export async function askForDates(skus: readonly string[]) {
  const isDated = async (sku: string) => (await fetchJsonOrNull(expiryAddress(sku)))?.track_expiry === true
  const asked = await Promise.all([...new Set(skus)].map(async (sku) => ((await isDated(sku)) ? shownSku(sku) : [])))
  const undated = asked.flat()
  if (undated.length === 0) return
  const text = `${undated.join(', ')}: кнопка «+» біля товару → партії`
  showToast({ ok: false, title: 'Вкажіть термін придатності', text, ms: NOTICE_MS })
}
