import { useEffect, useRef } from 'react'
import { readJson, type StorageKey, writeJson } from '@/core/storage'

export interface NewsRules<Item> {
  storageKey: StorageKey
  /** How many of the latest keys survive a reload. */
  kept: number
  keyOf: (item: Item) => string
}

function loadSeen(storageKey: StorageKey): Set<string> {
  const stored = readJson(storageKey)
  return new Set(Array.isArray(stored) ? stored.map(String) : [])
}

/** Tells of each item once. What the first answer holds is no news, however new it is. */
export function useNews<Item>(items: Item[] | undefined, rules: NewsRules<Item>, onNews: (fresh: Item[]) => void) {
  const seen = useRef<Set<string> | null>(null)
  const latest = useRef(onNews)
  latest.current = onNews

  useEffect(() => {
    if (!items) return
    const isBaseline = seen.current === null
    seen.current ??= loadSeen(rules.storageKey)
    const known = seen.current
    const fresh = items.filter((item) => !known.has(rules.keyOf(item)))
    if (fresh.length === 0) return
    for (const item of fresh) known.add(rules.keyOf(item))
    writeJson(rules.storageKey, [...known].slice(-rules.kept))
    if (!isBaseline) latest.current(fresh)
  }, [items, rules])
}
