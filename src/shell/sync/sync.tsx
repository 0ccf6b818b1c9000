import { createContext, type ReactNode, useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react'
import { detailText, errorText, isCutOff, isRefusal } from '@/core/api/failures'
import { refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { dotted, formatAgo } from '@/core/format'
import type { MarketplaceKey } from '@/core/shell'
import { SYNC_STATE_ADDRESS, type SyncState, useSyncState } from '@/core/sync'
import { parseServerDate } from '@/core/time'
import { useNow } from '@/core/useNow'
import { useIsSettled } from '../workspace/settled'

interface Sync {
  marketplace: MarketplaceKey
  /** A request of this window is under way; the server's own work is in its state. */
  isSending: boolean
  error: string | null
  run: () => Promise<void>
  forgetError: () => void
}
const Context = createContext<Sync | null>(null)
export function useSync(): Sync {
  const sync = useContext(Context)
  if (!sync) throw new Error('No SyncProvider above')
  return sync
}

const BETWEEN_FOCUS_SYNCS = 120_000

export function SyncProvider({ marketplace, children }: { marketplace: MarketplaceKey; children: ReactNode }) {
  const [isSending, setSending] = useState(false)
  const [error, setError] = useState<string | null>(null)
  const isUnderWay = useRef(false)
  const lastOnFocus = useRef(0)

  const run = useCallback(async () => {
    if (isUnderWay.current) return
    isUnderWay.current = true
    setSending(true)
    setError(null)
    try {
      await sendJson('POST', marketplace === 'rozetka' ? '/api/sync/rozetka/all' : '/api/sync/all')
      await refreshKeys(SYNC_STATE_ADDRESS)
    } catch (problem) {
      // Without the server's words nobody would know whose key has run out.
      setError(
        isRefusal(problem) ? dotted(`sync failed: ${problem.status}`, detailText(problem.body)) : errorText(problem),
      )
    } finally {
      isUnderWay.current = false
      setSending(false)
    }
  }, [marketplace])

  useEffect(() => {
    const wake = () => {
      // A computer that wakes has no network yet, and nobody has asked for this sync.
      if (isCutOff() || Date.now() - lastOnFocus.current < BETWEEN_FOCUS_SYNCS) return
      lastOnFocus.current = Date.now()
      void run()
    }
    window.addEventListener('focus', wake)
    return () => window.removeEventListener('focus', wake)
  }, [run])

  const forgetError = useCallback(() => setError(null), [])
  const sync = useMemo(
    () => ({ marketplace, isSending, error, run, forgetError }),
    [marketplace, isSending, error, run, forgetError],
  )
  return (
    <Context value={sync}>
      <SyncPoll />
      {children}
    </Context>
  )
}

/** Alone here, so that an answer draws nothing but what shows it. */
function SyncPoll() {
  useRead(useIsSettled() ? SYNC_STATE_ADDRESS : null, {
    refreshInterval: (latest) => (latest?.is_syncing ? 4_000 : 30_000),
  })
  return null
}

/** How long ago the later of the marketplace's two syncs ended; "" while nothing is known. */
function syncAgeOf(state: SyncState | undefined, marketplace: MarketplaceKey): string {
  if (!state) return ''
  const ends =
    marketplace === 'rozetka' ? [state.rozetka_products, state.rozetka_orders] : [state.products, state.orders]
  const times = ends.map((end) => parseServerDate(end?.last_synced_at)?.getTime() || 0)
  return formatAgo(Math.max(...times))
}

/** The age grows by itself between two answers. */
export function useSyncAge(): string {
  const state = useSyncState()
  const { marketplace } = useSync()
  useNow(60_000)
  return syncAgeOf(state, marketplace)
}
