import { normalizePhoneUa } from '@/core/format'
import { timeBefore } from '../core/days'
import type { Store } from '../core/facts'
import { orderIndex } from '../orders/orderIndex'
import { secondsAfter, startCall } from './callFacts'
import type { PbxFacts } from './telephonyFacts'

const DAYS = 30
const BEFORE_ORDER_SECONDS = 600

/**
 * The last month of a PBX that is connected for the first time: every third buyer of the shop rang before ordering.
 * These calls are long over, so nobody is told of them.
 */
export function fetchPastCalls(store: Store, pbx: PbxFacts, now: Date) {
  if (store.call.where('shop_id', pbx.shop_id).some(({ provider }) => provider === pbx.provider)) return
  const since = timeBefore(now, DAYS)
  const callers = orderIndex(store)
    .newestFirst.filter(({ shop_id, date_created }) => shop_id === pbx.shop_id && date_created > since)
    .filter(({ phone }, place) => place % 3 === 0 && normalizePhoneUa(phone))
  for (const { id, phone, date_created } of callers.toReversed()) {
    const at = secondsAfter(date_created, -BEFORE_ORDER_SECONDS)
    const call = startCall(store, pbx, { direction: 'in', phone, extension: '901' }, at)
    const answered_at = secondsAfter(at, 4 + (id % 12))
    store.call.put({ ...call, answered_at, ended_at: secondsAfter(answered_at, 40 + (id % 180)), script: null })
  }
  store.pbx.put({ ...pbx, last_event_at: now.toISOString() })
}
