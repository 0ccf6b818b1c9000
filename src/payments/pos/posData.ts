import { userScopedKey } from '@/core/api/browserSession'
import { ApiError, UNCLEAR_ANSWER_TEXT } from '@/core/api/failures'
import { refreshKeys } from '@/core/api/reads'
import { ofShop, sendJson } from '@/core/api/requests'
import { whileBusy } from '@/core/events'
import { readJson, removeKey, writeJson } from '@/core/storage'
import { untilLongestAnswer } from '@/orders/paidRequest'
import type { Unanswered } from '../useMadeOnce'
import type { SaleBody } from './sale'

const UNANSWERED = 'kx_sale_unanswered'

/** The key of the new order. */
export async function sendSale(body: SaleBody): Promise<number> {
  const init = { headers: ofShop(body.shop_id), signal: untilLongestAnswer() }
  const answer = await whileBusy(sendJson('POST', '/api/manual/orders', body, init))
  if (!answer.id) throw new ApiError(200, UNCLEAR_ANSWER_TEXT)
  return answer.id
}
export const refreshAfterSale = () => refreshKeys('/api/master-stock', '/api/kpi', '/api/orders')

/** Kept also for after a reload, when the same goods are scanned anew. */
export const unansweredSale: Unanswered<SaleBody> = {
  get current() {
    return readJson(userScopedKey(UNANSWERED)) as Unanswered<SaleBody>['current']
  },
  set current(sale) {
    if (sale) writeJson(userScopedKey(UNANSWERED), sale)
    else removeKey(userScopedKey(UNANSWERED))
  },
}
