import { mutate } from 'swr'
import { beginsWith, refreshes } from './reads'

const GATHER_MS = 300

/** What one window has changed is read anew in all others of this browser; a hidden one does so when it is seen again. */
export function shareRefreshes(): () => void {
  if (typeof BroadcastChannel === 'undefined') return () => {}
  const channel = new BroadcastChannel('kx-refresh')
  const changed = new Set<string>()
  let timer: number | undefined
  function readAnew() {
    if (document.hidden || changed.size === 0) return
    const prefixes = [...changed]
    changed.clear()
    // Not `refreshKeys`: the windows would answer each other for ever.
    void mutate((key) => beginsWith(key, prefixes))
  }
  channel.onmessage = ({ data }: MessageEvent<string[]>) => {
    for (const prefix of data) changed.add(prefix)
    clearTimeout(timer)
    timer = window.setTimeout(readAnew, GATHER_MS)
  }
  refreshes.tell = (prefixes) => channel.postMessage(prefixes)
  document.addEventListener('visibilitychange', readAnew)
  return () => {
    refreshes.tell = undefined
    clearTimeout(timer)
    document.removeEventListener('visibilitychange', readAnew)
    channel.close()
  }
}
