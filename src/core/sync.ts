import { useKnown } from './api/useKnown'
import './coreContract'

export const SYNC_STATE_ADDRESS = '/api/sync/state'

interface SyncEnd {
  last_synced_at?: string | null
}

/** What the server tells of its work with the marketplaces. */
export interface SyncState {
  is_syncing?: boolean
  products?: SyncEnd
  orders?: SyncEnd
  rozetka_products?: SyncEnd
  rozetka_orders?: SyncEnd
  /** Jobs under way; an entity that contains "products" or "orders" tells which kind. */
  running?: { entity: string }[]
}

/** A newcomer's history is still on its way: what is there says little of how the business goes. */
export const isFirstLoad = ({ is_syncing, orders, rozetka_orders }: SyncState = {}) =>
  Boolean(is_syncing) && !orders?.last_synced_at && !rozetka_orders?.last_synced_at

/** The shell asks for it; every other reader hears the same answers. */
export const useSyncState = () => useKnown(SYNC_STATE_ADDRESS)
