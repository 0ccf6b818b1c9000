import { errorText } from '@/core/api/failures'
import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { useFeed } from '@/core/api/useFeed'
import { queryOf } from '@/core/query'
import { safeHref } from '@/core/safeLink'
import {
  type CallKind,
  type CallRecord,
  type CallsAnalyticsRecord,
  type CallsPage,
  type ClickToCallAnswer,
  type LiveCallRecord,
  providerName,
} from './call'
import type { SoftphoneAccount } from './connections'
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
  return `/api/binotel/history?${queryOf({ kind, sort, ...paging, q, ...since })}`
}

export const useCallsPage = (filter: CallFilter) =>
  useFeed<CallsPage>(historyAddress(filter), { refreshInterval: 30_000 })
export const useCallsAnalytics = (days: string) =>
  useFeed<CallsAnalyticsRecord>(`/api/binotel/analytics?days=${days}`, { refreshInterval: 120_000 })
export const usePhoneCalls = (phone: string) =>
  useRead<{ connected: boolean; items: CallRecord[] }>(
    phone ? `/api/binotel/calls?phone=${encodeURIComponent(phone)}` : null,
  )

const LIVE = '/api/binotel/live'
/** The cache asks nothing while the tab is hidden, and at once when it is back. */
export function useLiveCalls(isWanted: boolean): LiveCallRecord[] {
  const options = { refreshInterval: 4_000, dedupingInterval: 2_000 }
  const { data, error } = useRead<{ items: LiveCallRecord[] }>(isWanted ? LIVE : null, options)
  // A call of which nothing is known any more must not look as if it still rang.
  return (!error && data?.items) || []
}
export const refreshCalls = () => refreshKeys('/api/binotel/history', '/api/binotel/calls?', '/api/binotel/analytics')

export const NO_RECORDING_TEXT = 'Запису немає'
export async function readRecording(id: CallRecord['id']): Promise<string> {
  const url = safeHref((await readOnce<{ url?: string }>(`/api/binotel/calls/${id}/record`)).url)
  if (!url) throw new Error(NO_RECORDING_TEXT)
  return url
}
export async function analyseCall(id: CallRecord['id']) {
  await sendJson('POST', `/api/binotel/calls/${id}/ai`)
  await refreshCalls()
}

export const requestSoftphoneAccount = (create: boolean) =>
  sendJson<SoftphoneAccount>('POST', '/api/echat-voip/softphone', { create })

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
    const answer = await sendJson<ClickToCallAnswer>('POST', '/api/binotel/click-to-call', body)
    void refreshKeys(LIVE)
    if (answer.via_browser) return { ok: true, msg: 'Зʼєдную через браузер — говоріть у мікрофон компʼютера' }
    softphoneState.expectUntil = 0
    const msg = `${providerName(answer.provider)} дзвонить на ваш номер ${answer.internal_number} — візьміть трубку`
    return { ok: true, msg }
  } catch (problem) {
    softphoneState.expectUntil = 0
    return { ok: false, msg: errorText(problem, (status) => `Не вдалося подзвонити (HTTP ${status})`) }
  }
}
