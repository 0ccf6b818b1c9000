import { sendJson } from '@/core/api/requests'
import { changingStock } from './stockData'

/** One stock for all marketplaces, or each card its own; every reader of the account hears of it. */
export const saveStockMode = (isShared: boolean) =>
  changingStock(sendJson('POST', '/api/master-stock/sync-confirm', { enable: isShared }), '/api/auth/me')
