import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { storedUser } from '@/core/session'
import { writeJson } from '@/core/storage'
import { changingStock } from './stockData'

const MOST_ROWS = 500
/** As many of the goods as one answer tells. A marketplace that was connected a moment ago is still bringing its cards. */
export const useStockRows = () => useRead(at('/api/master-stock', { page_size: MOST_ROWS }), { refreshInterval: 4_000 })

/** One stock for all marketplaces, or each card its own; every reader of the account hears of it. */
export async function saveStockMode(isShared: boolean) {
  await changingStock(sendJson('POST', '/api/master-stock/sync-confirm', { enable: isShared }), '/api/auth/me')
  writeJson('kordyx_user', { ...storedUser(), stock_sync_enabled: isShared })
}
