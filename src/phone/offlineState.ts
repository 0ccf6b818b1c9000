import { useSyncExternalStore } from 'react'

interface OfflineState {
  down: boolean
  /** When the oldest answer that is shown during this outage was saved. */
  at: number | null
}

export let offlineState: OfflineState = { down: false, at: null }
const subscribers = new Set<() => void>()

export function setOffline(down: boolean, savedAt?: number) {
  const times = [offlineState.at, savedAt].filter((time) => typeof time === 'number')
  const at = down && times.length > 0 ? Math.min(...times) : null
  if (down === offlineState.down && at === offlineState.at) return
  offlineState = { down, at }
  for (const tell of subscribers) tell()
}

function subscribe(tell: () => void) {
  subscribers.add(tell)
  return () => void subscribers.delete(tell)
}
export const useOfflineState = () => useSyncExternalStore(subscribe, () => offlineState)
