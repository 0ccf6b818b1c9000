import { sendJson } from '@/core/api/requests'
import { storedUser } from '@/core/session'
import { writeJson } from '@/core/storage'
import { changingStock } from './stockData'

/** One stock for all marketplaces, or each card its own; every reader of the account hears of it. */
export async function saveStockMode(isShared: boolean) {
  await changingStock(sendJson('POST', '/api/master-stock/sync-confirm', { enable: isShared }), '/api/auth/me')
  writeJson('kordyx_user', { ...storedUser(), stock_sync_enabled: isShared })
}
