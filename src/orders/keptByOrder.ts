import { readJson, type StorageKey, writeJson } from '@/core/storage'

/** What has to be known of an order after a reload and in other tabs, as long as it matters. */
export function keptByOrder<T extends { since: number }>(key: StorageKey, longestMs: number) {
  function all(): Record<string, T> {
    const kept = readJson(key)
    const entries: [string, T][] = kept && typeof kept === 'object' ? Object.entries(kept) : []
    return Object.fromEntries(entries.filter(([, one]) => Date.now() - one?.since < longestMs))
  }
  return {
    all,
    get: (orderId: number): T | undefined => all()[orderId],
    set: (orderId: number, value: T) => writeJson(key, { ...all(), [orderId]: value }),
    drop(orderId: number) {
      const { [orderId]: _gone, ...others } = all()
      writeJson(key, others)
    },
  }
}
