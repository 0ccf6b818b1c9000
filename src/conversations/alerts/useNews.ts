import { useEffect, useRef } from 'react'
import { readJson, type StorageKey, writeJson } from '@/core/storage'
import { isSeenElsewhere } from './inSight'

export interface NewsRules<Item> {
  /** Where all windows of this browser note what one of them has told. */
  storageKey: StorageKey
  /** How many of the latest keys stay there. */
  kept: number
  keyOf: (item: Item) => string
  /** Whether it may be news to whoever had the answer before this one at that time; left out: any may. */
  isRecent?: (item: Item, lastAnswerAt: number) => boolean
}

/** Those that no other window has told yet, which are told by now. */
function takeUntold<Item>(fresh: Item[], { storageKey, kept, keyOf }: NewsRules<Item>): Item[] {
  const stored = readJson(storageKey)
  const told = new Set(Array.isArray(stored) ? stored.map(String) : [])
  const untold = fresh.filter((item) => !told.has(keyOf(item)))
  if (untold.length > 0) writeJson(storageKey, [...told, ...untold.map(keyOf)].slice(-kept))
  return untold
}

/**
 * Tells of each item once, in one window: a hidden one leaves it to those that somebody sees. What the first answer
 * holds is no news, however new it is.
 */
export function useNews<Item>(items: Item[] | undefined, rules: NewsRules<Item>, onNews: (fresh: Item[]) => void) {
  const known = useRef<{ keys: Set<string>; at: number } | null>(null)
  const latest = useRef(onNews)
  latest.current = onNews

  useEffect(() => {
    if (!items) return
    const before = known.current
    known.current = { keys: new Set([...(before?.keys ?? []), ...items.map(rules.keyOf)]), at: Date.now() }
    if (!before) return
    const isNews = (item: Item) => !before.keys.has(rules.keyOf(item)) && rules.isRecent?.(item, before.at) !== false
    const fresh = items.filter(isNews)
    if (fresh.length === 0) return
    void isSeenElsewhere().then((isSeen) => {
      const untold = isSeen ? [] : takeUntold(fresh, rules)
      if (untold.length > 0) latest.current(untold)
    })
  }, [items, rules])
}
