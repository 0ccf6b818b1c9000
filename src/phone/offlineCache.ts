import { getToken } from '@/core/api/browserSession'
import { readJson, readText, removeKey, storedKeys, whenStorageIsFull, writeText } from '@/core/storage'

const OFFLINE_CACHE_PREFIX = 'kx_oc:'
const OFFLINE_CACHE_MAX_CHARS = 400_000
const OFFLINE_CACHE_MAX_ENTRIES = 40

export const CACHEABLE_PATHS =
  /^\/api\/(auth\/me|shops|(orders|chats)([/?]|$)|kpi|sales\/daily|master-stock|tasks|customers|manual\/products|incoming|batches|chat-templates|support\/messages)/

type ShopId = number | null | undefined
interface Entry<T> {
  /** When it was saved. */
  t: number
  d: T
}

export const offlineCacheKey = (url: string, shopId?: ShopId) =>
  `${OFFLINE_CACHE_PREFIX}${getToken()?.slice(-12) ?? ''}:${shopId ?? ''}:${url}` as const

export function readOfflineCache<T>(url: string, shopId: ShopId): Entry<T> | undefined {
  const entry = readJson(offlineCacheKey(url, shopId))
  return entry && typeof entry === 'object' && 't' in entry && 'd' in entry ? (entry as Entry<T>) : undefined
}

/** An entry begins with `{"t":` and 13 digits: forty long answers are not parsed at every write. */
const savedAt = (text: string | null) => Number(text?.slice(5, 18)) || 0

export function writeOfflineCache(url: string, shopId: ShopId, answer: unknown) {
  const text = JSON.stringify({ t: Date.now(), d: answer })
  if (text.length > OFFLINE_CACHE_MAX_CHARS) return
  writeText(offlineCacheKey(url, shopId), text)
  const surplus = storedKeys(OFFLINE_CACHE_PREFIX).length - OFFLINE_CACHE_MAX_ENTRIES
  if (surplus > 0) dropOldest(surplus)
}

/** Without these two the phone opens nothing of the others. They are read at the start only, and grow old. */
const STARTS_WITH = ['/api/auth/me', '/api/shops']

function dropOldest(count: number): boolean {
  const needed: string[] = STARTS_WITH.map((url) => offlineCacheKey(url))
  const oldestFirst = storedKeys(OFFLINE_CACHE_PREFIX)
    .filter((key) => !needed.includes(key))
    .map((key) => ({ key, at: savedAt(readText(key)) }))
    .sort((a, b) => a.at - b.at)
  for (const { key } of oldestFirst.slice(0, count)) removeKey(key)
  return oldestFirst.length > 0
}
// A draft is worth more than an old answer.
whenStorageIsFull(() => dropOldest(1))

export function clearOfflineCache() {
  for (const key of storedKeys(OFFLINE_CACHE_PREFIX)) removeKey(key)
}
