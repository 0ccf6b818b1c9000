import type { ShopRecord } from '@/core/shop'
import type { SyncState } from '@/core/sync'
import { hasFilter, type OrderFilters } from './filters'

/** Why a list is empty: nothing fits the filters, the first orders are still on their way, or there are none, ever at Kasta. */
export type EmptyKind = 'filter' | 'sync' | 'kasta' | 'none'

export function emptyKind(
  filters: OrderFilters,
  marketplace: string,
  sync: SyncState | undefined,
  shops: readonly ShopRecord[] = [],
): EmptyKind {
  if (hasFilter(filters)) return 'filter'
  const wasSynced = Boolean(sync?.orders?.last_synced_at || sync?.rozetka_orders?.last_synced_at)
  // Who sells without these marketplaces would wait for ever.
  const willSync = shops.some((shop) => shop.has_prom || shop.has_rozetka)
  const isFirstSync = willSync && ['all', 'prom', 'rozetka'].includes(marketplace) && sync !== undefined && !wasSynced
  if (marketplace === 'kasta' && filters.period === 'all' && shops.some(({ has_kasta }) => has_kasta)) return 'kasta'
  return sync?.is_syncing || isFirstSync ? 'sync' : 'none'
}
