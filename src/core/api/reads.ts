import useSWR, { mutate, preload, SWRConfig, type SWRConfiguration, useSWRConfig } from 'swr'
import { getToken } from './browserSession'
import { type Addressed, type AnswerTo, completed, onDeclared } from './contract'
import { currentFace } from './face'
import type { ApiError } from './failures'
import { type Expected, endedWrites, recordOf, requestRecord, takeEarlyAnswer } from './requests'

const SHOP = 'shop-'

const { cache: kept } = SWRConfig.defaultValue
onDeclared((added) => {
  for (const key of kept.keys()) {
    const answer = kept.get(key)?.data
    // In its place: what was read ahead also waits outside the cache, for its first reader. The rest stays the same
    // objects, else all rows would be drawn anew.
    if (answer) Object.assign(answer, completed('GET', key, answer, added))
  }
})

interface ReadRules extends Expected {
  /** A 401 is a failure like any other here, and signs nobody out. */
  keepsSession?: boolean
}

/** Reads that have just begun. A write refreshes what it changed, and then its caller what it shows: one answer does. */
const begun = new Map<string, Promise<unknown>>()
let begunAfterWrites = 0
/** By address, the end of its last read. */
const ends = new Map<string, Promise<void>>()

let isRereading = false

/** The fetcher of the cache: fails on every refusal, so that the last good answer stays on the screen. */
export function apiFetcher<T>(key: string, rules: ReadRules = {}): Promise<T> {
  // On a busy page a write can end before the timer below runs: a read from before it must not stand for its refresh.
  if (begunAfterWrites !== endedWrites()) begun.clear()
  begunAfterWrites = endedWrites()
  const same = begun.get(key)
  if (same) return same as Promise<T>
  const answer = readFresh<T>(key, rules)
  begun.set(key, answer)
  const forget = () => void begun.delete(key)
  setTimeout(forget)
  ends.set(key, answer.then(forget, forget))
  return answer
}

/** What `ask` begins to read is read from the server itself, past whatever is kept of it. */
export function readingAnew<T>(ask: () => T): T {
  isRereading = true
  const asked = ask()
  isRereading = false
  return asked
}

async function readFresh<T>(key: string, rules: ReadRules): Promise<T> {
  const [address = key, shopId] = key.split(`#${SHOP}`)
  const { read } = currentFace()
  if (read) return read<T>(address, { ...rules, shopId: Number(shopId) || undefined, isFresh: isRereading })
  const token = getToken()
  const ask = () => requestRecord(address, Number(shopId))
  const early = isRereading ? undefined : takeEarlyAnswer(key)
  const answer = await (early?.catch(ask) ?? ask())
  if (answer.status === 401 && !rules.keepsSession) currentFace().onSessionRefused?.(token)
  return recordOf<T>(address, answer, rules)
}

interface ReadOptions<T>
  extends ReadRules,
    Pick<
      SWRConfiguration<T, ApiError>,
      | 'keepPreviousData'
      | 'refreshWhenHidden'
      | 'revalidateOnMount'
      | 'revalidateOnFocus'
      | 'revalidateOnReconnect'
      | 'revalidateIfStale'
      | 'dedupingInterval'
      | 'fallbackData'
      | 'compare'
    > {
  /** Milliseconds, or a function of the last answer; 0 stops. */
  refreshInterval?: number | ((latest: T | undefined) => number)
  /** Asks for this shop, whichever is chosen in the workspace; 0: for all. The answers are kept apart by `shopKey`. */
  shopId?: number
}

/** An answer of its own for an address that others read too: what follows the "#" is never sent. */
export const markedKey = <A extends string>(address: A, mark: string) => `${address}#${mark}` as A
/** Under which an answer for one shop is kept. */
export const shopKey = <A extends string>(address: A, id: number | undefined) =>
  id === undefined ? address : markedKey(address, `${SHOP}${id}`)

const retries: Record<string, ReturnType<typeof setTimeout>> = {}

/** Reads an address through the cache; `null` waits. A failed poll keeps the last answer, and polling goes on at its own pace. */
export function useRead<A extends Addressed<'GET'>>(
  address: A | null,
  { shopId, mayBeNull, keepsSession, refreshInterval, ...options }: ReadOptions<AnswerTo<'GET', A>> = {},
) {
  type Data = AnswerTo<'GET', A>
  const key: string | null = address && shopKey(address, shopId)
  const fetcher = (kept: string) => apiFetcher<Data>(kept, { mayBeNull, keepsSession })
  const { cache } = useSWRConfig()
  const latest: Data | undefined = key ? cache.get(key)?.data : undefined
  // The cache itself would ask a function only when its timer ends: after one 0 it would never poll again.
  const every = typeof refreshInterval === 'function' ? refreshInterval(latest) : (refreshInterval ?? 0)
  const read = useSWR<Data, ApiError>(key, fetcher, {
    ...options,
    // Of a hidden tab the cache would not try a failed poll again: one lost answer, and its notifications were over.
    ...(options.refreshWhenHidden && { isVisible: () => true }),
    refreshInterval: every,
    shouldRetryOnError: every > 0,
    onErrorRetry: (_error, key, _config, revalidate) => {
      // Each return to the tab fails too during an outage: all of them together must not become as many polls.
      clearTimeout(retries[key])
      retries[key] = setTimeout(revalidate, every)
    },
  })
  // Only who looks at `data` is drawn anew when it changes, and the pace has to follow it.
  if (typeof refreshInterval === 'function') void read.data
  return read
}

/** Options of a read that is dear to the server: it is not asked for again within this time, nor on focus. */
export const keptFor = (seconds: number) => ({ revalidateOnFocus: false, dedupingInterval: seconds * 1000 })

/** Whole steps of an address only: `/api/users` is no beginning of `/api/users-profit`, `/api/orders/1` none of `/api/orders/12`. */
export const beginsWith = (key: unknown, prefixes: string[]) =>
  typeof key === 'string' &&
  prefixes.some(
    (prefix) => key.startsWith(prefix) && (/\W$/.test(prefix) || /^($|[/?&#])/.test(key.slice(prefix.length))),
  )

/** The user's other windows show the same records: `otherWindows.ts` lets them know. */
export const refreshes: { tell?: (prefixes: string[]) => void } = {}

export const begunAmong = (prefixes: string[]) => [...begun].filter(([key]) => beginsWith(key, prefixes))

/** The cache drops an answer that a later request has overtaken: only the last one's is shown. */
async function untilShown(key: string): Promise<void> {
  const end = ends.get(key)
  await end
  if (end !== ends.get(key)) await untilShown(key)
}

/** A read may hang, or one refresh follow another without end: no form must wait for that. */
const LONGEST_WAIT_MS = 10_000

/**
 * After a write: what begins with one of these addresses is read again; the screens stay filled meanwhile. It ends when
 * they show what was written, ten seconds later at most.
 */
export async function refreshKeys(...prefixes: string[]) {
  refreshes.tell?.(prefixes)
  const refreshed = mutate((key) => beginsWith(key, prefixes))
  const reads = begunAmong(prefixes)
  const shown = refreshed.then(() => Promise.all(reads.map(([key]) => untilShown(key))))
  await Promise.race([shown, new Promise((resolve) => setTimeout(resolve, LONGEST_WAIT_MS))])
}

/** For a session that ends without a reload, once its screens have gone. Answers still on their way are dropped too. */
export function forgetReads() {
  return mutate(() => true, undefined)
}

/** The cache drops an answer that is on its way then: where nothing is known yet, it is asked for again. */
export const UNLESS_KNOWN = { revalidate: (known: unknown) => known === undefined }

/** Puts a known answer in the cache without a request. */
export function setRead<A extends Addressed<'GET'>>(
  address: A,
  answer: AnswerTo<'GET', A> | ((known: AnswerTo<'GET', A> | undefined) => AnswerTo<'GET', A> | undefined),
) {
  return mutate(address, answer, UNLESS_KNOWN)
}

/** Asks before any screen does: the first one to read the address takes this answer, and asks no second time. */
export async function readAhead(address: string) {
  await mutate(address, await preload(address, apiFetcher), { revalidate: false })
}

const pathOf = (key: string) => key.split(/[?#]/)[0]
/** Changes every known answer of an address, whatever its query, without a request. */
export function patchReads<A extends Addressed<'GET'>>(
  address: A,
  change: (known: AnswerTo<'GET', A>) => AnswerTo<'GET', A>,
) {
  return mutate<AnswerTo<'GET', A>>(
    (key) => typeof key === 'string' && pathOf(key) === pathOf(address),
    (known) => known && change(known),
    UNLESS_KNOWN,
  )
}
