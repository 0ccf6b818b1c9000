import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { askEvery } from '@/core/api/askEvery'
import { useWrite } from '@/core/api/useWrite'
import { DAY } from '@/core/durations'
import { readJson, removeKey, writeJson } from '@/core/storage'
import { parseServerDate } from '@/core/time'
import { useBriefState } from '@/core/useBriefState'
import { useNow } from '@/core/useNow'
import { type CompetitorListRecord, hasScanFailed, LONGEST_WAIT_MS, resumedWait } from '../competitor'
import { askForScan, invalidateCompetitorCaches, type Listing } from './competitorData'

const POLL_MS = 2_000
const FLASH_MS = 6_000
const STALE_MS = 7 * DAY

type Outcome = 'done' | 'timeout' | null

/** Rozetka is scanned within the request. Prom is waited for, also across a reload. */
export function useRescan(listing: Listing, list: CompetitorListRecord | undefined, reread: () => unknown) {
  const key = `kx_comp_wait_${listing.marketplace}_${listing.productId}` as const
  const [wait, setWait] = useState(() => resumedWait(readJson(key), Date.now()))
  const [flash, setFlash] = useBriefState<Outcome>(null, FLASH_MS)
  const { write, isBusy: isAsking, error } = useWrite()
  const now = useNow(wait && POLL_MS)
  const scan = list?.scrape_status

  function refreshCompetitors() {
    setFlash(null)
    return write(async () => {
      await askForScan(listing)
      if (listing.marketplace === 'rozetka') return invalidateCompetitorCaches(listing)
      const begun = { prev: scan?.checked_at ?? null, started: Date.now() }
      writeJson(key, begun)
      setWait(begun)
    })
  }

  const poll = useEffectEvent(reread)
  useEffect(() => {
    if (wait) return askEvery(POLL_MS, () => poll())
  }, [wait])

  const hasAnswered = Boolean(wait && scan?.checked_at && scan.checked_at !== wait.prev)
  const isOver = hasAnswered || Boolean(wait && now - wait.started > LONGEST_WAIT_MS)
  const endWait = useEffectEvent(() => {
    removeKey(key)
    setWait(null)
    if (!hasAnswered) return setFlash('timeout')
    if (!hasScanFailed(scan)) setFlash('done')
    void invalidateCompetitorCaches(listing)
  })
  useEffect(() => {
    if (isOver) endWait()
  }, [isOver])

  const isStale = now - (parseServerDate(list?.scraped_at)?.getTime() ?? now) > STALE_MS
  const hasRescanned = useRef(wait !== null)
  const rescanOnce = useEffectEvent(() => {
    if (!hasRescanned.current && !wait) void refreshCompetitors()
    hasRescanned.current = true
  })
  useEffect(() => {
    if (isStale) rescanOnce()
  }, [isStale])

  const seconds = wait && Math.max(0, Math.floor((now - wait.started) / 1000))
  return { refreshCompetitors, isBusy: isAsking || wait !== null, seconds, flash, error }
}
