import { readJson, writeJson } from './storage'

const KEY = 'setup_hints_dismissed_until_v1'

/** Hints that stay hidden, with the time until which they do. */
export function activeHintDismissals(): Record<string, number> {
  const stored = readJson(KEY)
  if (!stored || typeof stored !== 'object') return {}
  return Object.fromEntries(
    Object.entries(stored).filter(([, until]) => typeof until === 'number' && until > Date.now()),
  )
}
export function dismissHint(key: string, hours = 24) {
  writeJson(KEY, { ...activeHintDismissals(), [key]: Date.now() + hours * 3_600_000 })
}
