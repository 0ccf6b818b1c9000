import { useRead } from '@/core/api/reads'
import type { SalesHistoryRecord, StockLedgerEntry } from '../stock'

const addressOf = (sku: string) => `/api/master-stock/${encodeURIComponent(sku)}`

export const useLedger = (sku: string) => useRead<{ items?: StockLedgerEntry[] }>(`${addressOf(sku)}/ledger?limit=200`)

export const useSalesHistory = (sku: string, days: string) =>
  useRead<Partial<SalesHistoryRecord>>(`${addressOf(sku)}/sales-history?window_days=${days}`)
