/*
 * Reads an article's stock ledger, cut off at MOST_MOVES entries, and its sales history for a
 * given number of days.
 */
import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import '../stockContract'

/** The list has no pages. */
export const MOST_MOVES = 200
export const useLedger = (sku: string) => useRead(at('/api/master-stock/:sku/ledger', { sku, limit: MOST_MOVES }))

export const useSalesHistory = (sku: string, days: string) =>
  useRead(at('/api/master-stock/:sku/sales-history', { sku, window_days: days }))
