import { keptKey, userScopedKey } from '@/core/api/browserSession'
import { readJson, removeKey, type StorageKey, writeJson } from '@/core/storage'

/** Another account in this browser has its own: its products and campaigns may even bear the same numbers. */
export function saveStoredJson(key: StorageKey, value: unknown) {
  const own = userScopedKey(key)
  // An older version kept it for whoever came next.
  removeKey(key)
  if (value == null) removeKey(own)
  else writeJson(own, value)
}

/** An older version may have stored it: every field can be missing. */
export function loadStoredJson<T>(key: StorageKey): Partial<T> | null {
  const stored = readJson(keptKey(key))
  return typeof stored === 'object' ? (stored as Partial<T> | null) : null
}
