import { showToast } from '../events'
import { getActiveShopId, getToken } from './browserSession'
import { currentFace } from './face'
import { ApiError, detailText, NO_ANSWER_TEXT, UNCLEAR_ANSWER_TEXT } from './failures'

export const ofShop = (id: number | undefined): Record<string, string> => (id ? { 'X-Active-Shop-Id': String(id) } : {})

const REFUSED_RIGHT = 'Немає права'

async function tellRefusedRight(answer: Response) {
  const body = await answer.json().catch(() => null)
  const detail: unknown = body?.detail
  if (typeof detail !== 'string' || !detail.startsWith(REFUSED_RIGHT)) return
  const text = `${detail.replace(/^Немає права:\s*/, 'Не можна ')}. Попросіть власника акаунта.`
  showToast({ ok: false, title: REFUSED_RIGHT, text })
}

/** The one function that all requests go through. A header of the caller's own wins. */
export async function patchedFetch(address: string, init: RequestInit = {}): Promise<Response> {
  if (!address.startsWith('/api')) return fetch(address, init)
  const headers = new Headers(currentFace().headers())
  new Headers(init.headers).forEach((value, name) => {
    headers.set(name, value)
  })
  return watched(fetch(address, { ...init, headers }), (init.method ?? 'GET') !== 'GET')
}

let running = 0
let writesEnded = 0
async function watched(asked: Promise<Response>, isWrite = false): Promise<Response> {
  running++
  try {
    const answer = await asked
    if (answer.status === 403) void tellRefusedRight(answer.clone())
    return answer
  } finally {
    running--
    if (isWrite) writesEnded++
  }
}
/** Whether any answer is still awaited. */
export const isAwaiting = () => running > 0
/** Grows with every write that ends, however it ends. */
export const endedWrites = () => writesEnded

async function answerOf<T>(answer: Response): Promise<T> {
  const text = await answer.text()
  let body: unknown
  try {
    body = text ? JSON.parse(text) : null
  } catch {
    const detail = answer.ok ? UNCLEAR_ANSWER_TEXT : `HTTP ${answer.status}`
    throw new ApiError(answer.status, detail, undefined, text)
  }
  if (!answer.ok) throw new ApiError(answer.status, detailText(body) ?? `HTTP ${answer.status}`, body)
  return body as T
}

export interface Expected {
  /** `null` is an answer here, as "nothing found"; elsewhere it is a failed read. */
  mayBeNull?: boolean
}

/** The answer of a read, which is a record or a list: a screen that got anything else would break on it. */
export async function recordOf<T>(answer: Response, { mayBeNull = false }: Expected = {}): Promise<T> {
  const body = await answerOf<T>(answer)
  if (body === null ? mayBeNull : typeof body === 'object') return body
  throw new ApiError(answer.status, UNCLEAR_ANSWER_TEXT, body)
}

/** For callers that read the answer themselves; fails with an `ApiError` when there is none. */
export async function request(address: string, init?: RequestInit): Promise<Response> {
  try {
    return await patchedFetch(address, init)
  } catch (problem) {
    if (problem instanceof DOMException && problem.name === 'AbortError') throw problem
    throw new ApiError(0, NO_ANSWER_TEXT)
  }
}

/** One read outside the cache: a check, a search, an answer that nobody else shows. */
export async function readOnce<T>(address: string, { mayBeNull, ...init }: RequestInit & Expected = {}): Promise<T> {
  return recordOf<T>(await request(address, init), { mayBeNull })
}

export const fetchJsonOrThrow = <T>(address: string) => readOnce<T>(address)
export const fetchJsonOrNull = <T>(address: string): Promise<T | null> => readOnce<T>(address).catch(() => null)

export type WriteMethod = 'POST' | 'PUT' | 'PATCH' | 'DELETE'

/** A write; its answer may be empty. */
export async function sendJson<T = unknown>(
  method: WriteMethod,
  address: string,
  body?: unknown,
  init: Pick<RequestInit, 'headers' | 'signal' | 'keepalive'> = {},
): Promise<T> {
  const headers = new Headers(init.headers)
  if (body !== undefined) headers.set('Content-Type', 'application/json')
  return answerOf<T>(
    await request(address, { ...init, method, headers, body: body === undefined ? undefined : JSON.stringify(body) }),
  )
}

export async function sendForm<T = unknown>(address: string, form: FormData, init: RequestInit = {}): Promise<T> {
  return answerOf<T>(await request(address, { method: 'POST', ...init, body: form }))
}

const FRESH_MS = 30_000

/** What the start page has asked for already, while the bundles were on their way. Each answer is good for one use. */
export function takeEarlyAnswer(address: string, token = getToken()): Promise<Response> | undefined {
  const asked = window.__kxAsked
  const answer = asked?.answers[address]
  if (!asked || !answer) return
  delete asked.answers[address]
  const isOurs = asked.token === token && asked.shop === getActiveShopId()
  return isOurs && Date.now() - asked.at < FRESH_MS ? watched(answer) : undefined
}
