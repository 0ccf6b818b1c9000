import { at } from '@/core/api/contract'
import { errorText } from '@/core/api/failures'
import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { useFeed } from '@/core/api/useFeed'
import { safeHref } from '@/core/safeLink'
import { type CallKind, type CallRecord, type LiveCallRecord, providerName } from './call'
import './conversationsContract'
import { softphoneState } from './softphoneState'

export const CALLS_PAGE_SIZE = 50

export interface CallFilter {
  kind: CallKind
  period: 'today' | '7' | '30'
  sort: 'asc' | 'desc'
  q: string
  page: number
}
function historyAddress({ kind, period, sort, q, page }: CallFilter) {
  const paging = { limit: CALLS_PAGE_SIZE, offset: (page - 1) * CALLS_PAGE_SIZE }
  const since =
    period === 'today' ? { since: new Date(new Date().setHours(0, 0, 0, 0)).toISOString() } : { days: period }
  return at('/api/binotel/history', { kind, sort, ...paging, q, ...since })
}

export const useCallsPage = (filter: CallFilter) => useFeed(historyAddress(filter), { refreshInterval: 30_000 })
export const useCallsAnalytics = (days: string) =>
  useFeed(at('/api/binotel/analytics', { days }), { refreshInterval: 120_000 })
export const usePhoneCalls = (phone: string) => useRead(phone ? at('/api/binotel/calls', { phone }) : null)

const LIVE = '/api/binotel/live'
/** The cache asks nothing while the tab is hidden, and at once when it is back. */
export function useLiveCalls(isWanted: boolean): LiveCallRecord[] {
  const options = { refreshInterval: 4_000, dedupingInterval: 2_000 }
  const { data, error } = useRead(isWanted ? LIVE : null, options)
  // A call of which nothing is known any more must not look as if it still rang.
  return (!error && data?.items) || []
}
export const refreshCalls = () => refreshKeys('/api/binotel/history', '/api/binotel/calls?', '/api/binotel/analytics')

export const NO_RECORDING_TEXT = 'Запису немає'
export async function readRecording(id: CallRecord['id']): Promise<string> {
  const url = safeHref((await readOnce(at('/api/binotel/calls/:id/record', { id }))).url)
  if (!url) throw new Error(NO_RECORDING_TEXT)
  return url
}
/** It costs money: also after a lost answer the call shows whether it is there. */
export const analyseCall = (id: CallRecord['id']) =>
  sendJson('POST', at('/api/binotel/calls/:id/ai', { id })).finally(refreshCalls)

export const requestSoftphoneAccount = (create: boolean) => sendJson('POST', '/api/echat-voip/softphone', { create })

export interface ClickToCallResult {
  ok: boolean
  msg: string
}
/** For so long the softphone takes the next call by itself. */
const ANSWER_WINDOW_MS = 45_000

/** Never fails: a failure is a result too. */
export async function requestClickToCall(phone: string, shopId?: number | null): Promise<ClickToCallResult> {
  const isReady = softphoneState.status === 'ready'
  if (isReady) softphoneState.expectUntil = Date.now() + ANSWER_WINDOW_MS
  try {
    const body = { phone, shop_id: shopId ?? null, via_browser: isReady }
    const answer = await sendJson('POST', '/api/binotel/click-to-call', body)
    void refreshKeys(LIVE)
    if (answer.via_browser) return { ok: true, msg: 'Зʼєдную через браузер — говоріть у мікрофон компʼютера' }
    softphoneState.expectUntil = 0
    const msg = `${providerName(answer.provider)} дзвонить на ваш номер${answer.internal_number && ` ${answer.internal_number}`} — візьміть трубку`
    return { ok: true, msg }
  } catch (problem) {
    softphoneState.expectUntil = 0
    return { ok: false, msg: errorText(problem, (status) => `Не вдалося подзвонити (HTTP ${status})`) }
  }
}
