// How the phone reads: what has been seen stays without a connection. It writes as every face does. Every failure is an `ApiError` with a text for people; status 0: no answer came.
import { getToken } from '@/core/api/browserSession'
import type { Addressed, AnswerTo } from '@/core/api/contract'
import { currentFace } from '@/core/api/face'
import { ApiError } from '@/core/api/failures'
import { refreshKeys, shopKey } from '@/core/api/reads'
import { blobOf, recordOf, request, requestRecord, takeEarlyAnswer } from '@/core/api/requests'
import { httpErrorText } from './httpErrorText'
import { CACHEABLE_PATHS, readOfflineCache, writeOfflineCache } from './offlineCache'
import { setOffline } from './offlineState'

interface ForShop {
  /** Without it the server answers for all shops. */
  shopId?: number | null
}
export interface ReadRules extends ForShop {
  /** For a read that decides about a write: it fails where another would be answered from the offline cache. */
  isFresh?: boolean
  /** `null` is an answer here, as "nothing found". */
  mayBeNull?: boolean
  /** A 401 is a failure like any other here, and signs nobody out. */
  keepsSession?: boolean
}

const UNREACHABLE = [0, 502, 503, 504]

function httpError({ status, body, text }: ApiError): ApiError {
  const detail = body && typeof body === 'object' && 'detail' in body ? body.detail : text
  return new ApiError(status, httpErrorText(status, detail), body, text)
}

/** Words a failure for the phone. A refused session ends here, whichever screen asked. */
export function phoneFailure(problem: ApiError, token: string | null): ApiError {
  if (problem.status >= 200 && problem.status < 300) return problem
  if (problem.status === 401) currentFace().onSessionRefused?.(token)
  return httpError(problem)
}
async function inPhoneWords<T>(asked: Promise<T>, keepsSession = false): Promise<T> {
  const token = keepsSession ? null : getToken()
  try {
    return await asked
  } catch (problem) {
    throw problem instanceof ApiError ? phoneFailure(problem, token) : problem
  }
}

/** What the screens show from kept copies, or not at all, since nothing answered. */
const missed = new Set<string>()

/** Also what answers `useRead` on the phone. */
export async function answerTo<Data>(url: string, rules: ReadRules): Promise<Data> {
  const { shopId, isFresh, mayBeNull, keepsSession } = rules
  const token = getToken()
  const key = shopKey(url, shopId ?? undefined)
  missed.delete(key)
  const isCacheable = CACHEABLE_PATHS.test(url)
  try {
    const ask = () => requestRecord(url, shopId)
    const asked = (shopId ? undefined : takeEarlyAnswer(url)?.catch(ask)) ?? ask()
    const answer = await inPhoneWords(
      asked.then((raw) => recordOf<Data>(url, raw, { mayBeNull })),
      keepsSession,
    )
    setOffline(false)
    // Without the banner old figures would pass for today's.
    const old = [...missed]
    missed.clear()
    if (old.length > 0) void refreshKeys(...old)
    // An answer that comes after its session has ended would be kept for the next person.
    if (isCacheable && token === getToken()) writeOfflineCache(url, shopId, answer)
    return answer
  } catch (problem) {
    if (!(problem instanceof ApiError && UNREACHABLE.includes(problem.status))) throw problem
    missed.add(key)
    const kept = isCacheable && !isFresh ? readOfflineCache<Data>(url, shopId) : undefined
    setOffline(true, kept?.t)
    if (kept) return kept.d
    throw problem
  }
}

export const apiGet = <A extends Addressed<'GET'>>(url: A, rules: ReadRules = {}) =>
  answerTo<AnswerTo<'GET', A>>(url, rules)

async function download(url: string, init?: RequestInit): Promise<Blob> {
  const answer = await request(url, init)
  if (answer.ok) return blobOf(answer)
  throw new ApiError(answer.status, '', await answer.json().catch(() => undefined))
}
export const apiGetBlob = (url: string, init?: RequestInit) => inPhoneWords(download(url, init))
