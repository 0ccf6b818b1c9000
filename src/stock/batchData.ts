import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { NewBatch, SeedBatch } from './batches'
import type { BatchRecord, ExpirySettings, StockWriteResult } from './stock'
import { changingStock } from './stockData'

const expiryAddress = (sku: string) => `/api/master-stock/${encodeURIComponent(sku)}/expiry`

export const useBatches = (sku: string) => useRead<BatchRecord[]>(`/api/batches?sku=${encodeURIComponent(sku)}`)
export const useExpirySettings = (sku: string) => useRead<ExpirySettings>(expiryAddress(sku))

/** The change shows at once; what the server holds comes back whether it took it or not. */
export async function saveExpirySettings(sku: string, change: Partial<ExpirySettings>) {
  void setRead<ExpirySettings>(expiryAddress(sku), (known) => known && { ...known, ...change })
  try {
    await sendJson('PATCH', expiryAddress(sku), change)
  } finally {
    await refreshKeys('/api/master-stock')
  }
}

export const addBatch = (sku: string, batch: NewBatch) =>
  changingStock(sendJson<StockWriteResult>('POST', '/api/master-stock/batch', { sku, ...batch }))

export const seedBatches = (sku: string, batches: SeedBatch[]) =>
  changingStock(
    sendJson<StockWriteResult>('POST', '/api/master-stock/seed-batches', { sku, batches, replace_existing: true }),
  )

export const writeOffFromBatch = (id: number, qty: number, note: string | null) =>
  changingStock(sendJson<StockWriteResult>('POST', `/api/batches/${id}/write-off`, { qty, note }))

export const saveBatchExpiry = (id: number, expires_at: string | null) =>
  changingStock(sendJson('PATCH', `/api/batches/${id}/expiry`, { expires_at }))

export const deleteBatch = (id: number) => changingStock(sendJson('DELETE', `/api/batches/${id}`))
