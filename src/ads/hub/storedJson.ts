import { readJson, removeKey, type StorageKey, writeJson } from '@/core/storage'

export const saveStoredJson = (key: StorageKey, value: unknown) =>
  value == null ? removeKey(key) : writeJson(key, value)

/** An older version may have stored it: every field can be missing. */
export function loadStoredJson<T>(key: StorageKey): Partial<T> | null {
  const stored = readJson(key)
  return typeof stored === 'object' ? (stored as Partial<T> | null) : null
}
