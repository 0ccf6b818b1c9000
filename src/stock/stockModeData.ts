import { refreshKeys } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'

/** One stock for all marketplaces, or each card its own; every reader of the account hears of it. */
export async function saveStockMode(isShared: boolean) {
  await sendJson('POST', '/api/master-stock/sync-confirm', { enable: isShared })
  await refreshKeys('/api/auth/me')
}
