import { useEffect, useRef } from 'react'
import { type SyncState, useSyncState } from './sync'
import { useDayTurns } from './useDayTurns'

const endsOf = ({ products, orders, rozetka_products, rozetka_orders }: SyncState) =>
  [products, orders, rozetka_products, rozetka_orders].map((end) => end?.last_synced_at).join()

/** A first load may take half an hour, and whoever has just connected a shop watches it. */
const MEANWHILE_MS = 15_000

/** For a screen without a poll of its own: what a sync brings is read as it comes and once it is over, and "today" with each day. */
export function useAfterSync(refresh: () => unknown) {
  const state = useSyncState()
  const day = useDayTurns()
  const now = state && (state.is_syncing ? 'running' : `${day} ${endsOf(state)}`)
  const last = useRef(now)
  useEffect(() => {
    if (last.current && now !== last.current && now !== 'running') void refresh()
    last.current = now
  }, [now, refresh])
  useEffect(() => {
    if (now !== 'running') return
    const timer = setInterval(refresh, MEANWHILE_MS)
    return () => clearInterval(timer)
  }, [now, refresh])
}
