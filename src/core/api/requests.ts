import { showToast } from '../events'
import { getActiveShopId, getToken } from './browserSession'
import { type Addressed, type AnswerTo, type BodyFor, completed } from './contract'
import { currentFace } from './face'
import { ApiError, detailText, NO_ANSWER_TEXT, UNCLEAR_ANSWER_TEXT } from './failures'

/** For this shop, whichever is chosen in the workspace; 0: for all of them. */
export const ofShop = (id?: number | null): Record<string, string> =>
  id || id === 0 ? { 'X-Active-Shop-Id': String(id || '') } : {}

const REFUSED_RIGHT = 'Немає права'
const toldRights = new Set<string>()

async function tellRefusedRight(answer: Response, isWrite: boolean) {
  const body = await answer.json().catch(() => null)
  const detail: unknown = body?.detail
  if (typeof detail !== 'string' || !detail.startsWith(REFUSED_RIGHT)) return
  // A right that is taken at work refuses several polls, again and again.
  if (!isWrite && toldRights.has(detail)) return
  toldRights.add(detail)
  const text = `${detail.replace(/^Немає права:\s*/, 'Не можна ')}. Попросіть власника акаунта.`
  showToast({ ok: false, title: REFUSED_RIGHT, text })
}

/** The one function that all requests go through. A header of the caller's own wins: an empty one takes ours away. */
export async function patchedFetch(address: string, init: RequestInit = {}): Promise<Response> {
  if (!address.startsWith('/api')) return fetch(address, init)
  const headers = new Headers(currentFace().headers())
  new Headers(init.headers).forEach((value, name) => {
    if (value) headers.set(name, value)
    else headers.delete(name)
  })
  return watched(fetch(address, { ...init, headers }), (init.method ?? 'GET') !== 'GET')
}

let running = 0
let writesEnded = 0
async function watched(asked: Promise<Response>, isWrite = false): Promise<Response> {
  running++
  try {
    const answer = await asked
    if (answer.status === 403) void tellRefusedRight(answer.clone(), isWrite)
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

/** Also for an answer that broke off: what it said of a write, nobody knows. */
function tellSilence(problem: unknown): never {
  if (problem instanceof DOMException && problem.name === 'AbortError') throw problem
  throw new ApiError(0, NO_ANSWER_TEXT)
}
export const blobOf = (answer: Response): Promise<Blob> => answer.blob().catch(tellSilence)

/** What an answer says, and how it says it. Words that are no JSON, as a gateway's page, leave the body `undefined`. */
async function bodyOf(answer: Response): Promise<{ body: unknown; text: string }> {
  const text = await answer.text().catch(tellSilence)
  let body: unknown
  try {
    body = text ? JSON.parse(text) : null
  } catch {}
  if (!answer.ok) throw failed(answer, detailText(body) ?? `HTTP ${answer.status}`, body, text)
  return { body, text }
}
const failed = ({ status }: Response, detail: string, body: unknown, text: string) =>
  new ApiError(status, detail, body, body === undefined ? text : '')

export interface Expected {
  /** `null` is an answer here, as "nothing found"; elsewhere it is a failed read. */
  mayBeNull?: boolean
}

/** The answer of a read, which is a record or a list: a screen that got anything else would break on it. */
export async function recordOf<T>(address: string, answer: Response, { mayBeNull = false }: Expected = {}): Promise<T> {
  const { body, text } = await bodyOf(answer)
  if (body === null ? mayBeNull : typeof body === 'object') return completed('GET', address, body) as T
  throw failed(answer, UNCLEAR_ANSWER_TEXT, body, text)
}

/** The answer of a write that succeeded may be empty or unreadable: it is done all the same. */
async function doneOf<T>(method: string, address: string, answer: Response): Promise<T> {
  const { body } = await bodyOf(answer)
  return completed(method, address, body ?? {}) as T
}

/** For callers that read the answer themselves; fails with an `ApiError` when there is none. */
export async function request(address: string, init?: RequestInit): Promise<Response> {
  return patchedFetch(address, init).catch(tellSilence)
}

/** A connection that broke in silence never answers: polls and next writes would wait for ever. A gateway gives up by then. */
const longestAnswer = () => AbortSignal.timeout?.(90_000)
/** For what a screen shows and may poll. */
export const requestRecord = (address: string, shopId?: number | null) =>
  request(address, { headers: ofShop(shopId), signal: longestAnswer() })

/** The functions below serve every face, each in its own words. */
export async function inOwnWords<T>(ask: () => Promise<T>): Promise<T> {
  const token = getToken()
  try {
    return await ask()
  } catch (problem) {
    throw problem instanceof ApiError ? (currentFace().failure?.(problem, token) ?? problem) : problem
  }
}

/** One read outside the cache: a check, a search, an answer that nobody else shows. */
export function readOnce<A extends Addressed<'GET'>>(
  address: A,
  { mayBeNull, ...init }: RequestInit & Expected = {},
): Promise<AnswerTo<'GET', A>> {
  return inOwnWords(async () =>
    recordOf(address, await request(address, { signal: longestAnswer(), ...init }), { mayBeNull }),
  )
}

export const fetchJsonOrThrow = <A extends Addressed<'GET'>>(address: A) => readOnce<A>(address)
export const fetchJsonOrNull = <A extends Addressed<'GET'>>(address: A) => readOnce<A>(address).catch(() => null)

export type WriteMethod = 'POST' | 'PUT' | 'PATCH' | 'DELETE'

type SendOptions = Pick<RequestInit, 'headers' | 'signal' | 'keepalive'>
type Sent<Body> = undefined extends Body ? [body?: Body, init?: SendOptions] : [body: Body, init?: SendOptions]

/** A write. An empty answer is an empty record; none in time is a lost one. */
export function sendJson<M extends WriteMethod, A extends Addressed<M>>(
  method: M,
  address: A,
  ...[body, init = {}]: Sent<BodyFor<M, A>>
): Promise<AnswerTo<M, A>> {
  const headers = new Headers(init.headers)
  const fields = body ?? (method === 'DELETE' ? undefined : currentFace().emptyBody)
  if (fields !== undefined) headers.set('Content-Type', 'application/json')
  const sent = { signal: longestAnswer(), ...init, method, headers, body: fields && JSON.stringify(fields) }
  return inOwnWords(async () => doneOf(method, address, await request(address, sent)))
}

export function sendForm<A extends Addressed<'POST'>>(
  address: A,
  form: FormData,
  init: RequestInit = {},
): Promise<AnswerTo<'POST', A>> {
  return inOwnWords(async () =>
    doneOf('POST', address, await request(address, { ...init, method: 'POST', body: form })),
  )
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
