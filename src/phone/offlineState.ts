import { useSyncExternalStore } from 'react'
import { makeHearers } from '@/core/hearers'

interface OfflineState {
  down: boolean
  /** When the oldest answer that is shown during this outage was saved. */
  at: number | null
}

export let offlineState: OfflineState = { down: false, at: null }
const hearers = makeHearers()

export function setOffline(down: boolean, savedAt?: number) {
  const times = [offlineState.at, savedAt].filter((time) => typeof time === 'number')
  const at = down && times.length > 0 ? Math.min(...times) : null
  if (down === offlineState.down && at === offlineState.at) return
  offlineState = { down, at }
  hearers.tell()
}

export const useOfflineState = () => useSyncExternalStore(hearers.listen, () => offlineState)
