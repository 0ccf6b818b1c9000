import type { SyncState } from '@/core/sync'
import { hasFilter, type OrderFilters } from './filters'

/** Why a list is empty: nothing fits the filters, the first orders are still on their way, or there are none. */
export type EmptyKind = 'filter' | 'sync' | 'none'

export function emptyKind(filters: OrderFilters, marketplace: string, sync: SyncState | undefined): EmptyKind {
  if (hasFilter(filters)) return 'filter'
  const wasSynced = Boolean(sync?.orders?.last_synced_at || sync?.rozetka_orders?.last_synced_at)
  const isFirstSync = ['all', 'prom', 'rozetka'].includes(marketplace) && sync !== undefined && !wasSynced
  return sync?.is_syncing || isFirstSync ? 'sync' : 'none'
}
