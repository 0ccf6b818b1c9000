import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { showToast, useKordyxEvent } from '@/core/events'
import { NO_RIGHT_TEXT } from '@/core/rights'
import type { MarketplaceKey, PageKey } from '@/core/shell'
import { writeText } from '@/core/storage'
import { mayLeave, PAGE } from '@/core/unsaved'
import { MODAL_BACK_STACK } from '@/ui_kit/useModalHistory'
import {
  admittedPage,
  bodyKey,
  buildRouteHash,
  effectiveMarketplace,
  isAt,
  isModalHash,
  openMarketplace,
  type Route,
  readRouteFromHash,
} from './route'

/** What each history entry of the shell carries; the operator's page has no address that could be typed. */
interface EntryState {
  kx: true
  page: PageKey
  /** The chosen one, for a reload: no address tells "all" on a page of one marketplace. */
  marketplace: MarketplaceKey
  /** Of a dialog's entry: the address that it covers. */
  under?: string
}

function routeOfEntry(chosen?: MarketplaceKey): Route {
  const state = history.state as EntryState | null
  // The dialog is gone by now: the page finds its own address again, with all that it keeps there.
  if (state?.kx && isModalHash(location.hash)) history.replaceState(state, '', state.under)
  const { page, marketplace } = readRouteFromHash(location.hash, chosen ?? state?.marketplace)
  return { page: admittedPage(state?.kx && state.page === 'admin' ? 'admin' : page), marketplace }
}

function writeEntry(how: 'push' | 'replace', hash: string, page: PageKey, marketplace: MarketplaceKey) {
  const state: EntryState = { kx: true, page, marketplace }
  if (how === 'push') history.pushState(state, '', hash)
  else history.replaceState(state, '', hash)
}

/** What "all" stands for on a page of one marketplace is settled when the page opens: another tab may choose meanwhile. */
const settle = (route: Route) => ({ ...route, shown: effectiveMarketplace(route) })

/** The page and marketplace on screen. They, the address and the browser's history always tell the same. */
export function useRoute() {
  const [route, setRoute] = useState(() => settle(routeOfEntry()))
  const isWritten = useRef(false)
  const isHistoryStep = useRef(false)
  const latest = useRef(route)
  const { page, marketplace: chosen, shown } = route

  /** False when something typed keeps the page. */
  const turnTo = useCallback((next: Route): boolean => {
    const now = latest.current
    if (now.page === next.page && now.marketplace === next.marketplace) return true
    const settled = settle(next)
    const isSameBody = bodyKey(now.page, now.shown) === bodyKey(next.page, settled.shown)
    if (!isSameBody && !mayLeave(PAGE)) return false
    latest.current = settled
    setRoute(settled)
    return true
  }, [])

  useLayoutEffect(() => {
    const hash = buildRouteHash(page, shown, location.hash)
    const isThere = isAt(location.hash, hash)
    // An entry that a dialog left behind is taken over: Back shall not stop at it.
    const isNew = isWritten.current && !isThere && !isModalHash(location.hash)
    writeEntry(isNew ? 'push' : 'replace', isThere ? location.hash : hash, page, chosen)
    isWritten.current = true
    writeText('kx_page', page)
    if (shown !== 'all') writeText('marketplace', shown)
  }, [page, chosen, shown])

  useEffect(() => {
    const follow = () => {
      if (isModalHash(location.hash) && MODAL_BACK_STACK.length > 0) return
      const next = routeOfEntry(latest.current.marketplace)
      if (!turnTo(next)) {
        // Its entry comes back: the next Back finds the page again.
        const { page, marketplace, shown } = latest.current
        return writeEntry('push', buildRouteHash(page, shown), page, marketplace)
      }
      isHistoryStep.current = true
      const { shown } = latest.current
      const hash = buildRouteHash(next.page, shown, location.hash)
      // Also what a link has made: a dialog over it takes its page from there.
      writeEntry('replace', isAt(location.hash, hash) ? location.hash : hash, next.page, next.marketplace)
    }
    window.addEventListener('popstate', follow)
    window.addEventListener('hashchange', follow)
    return () => {
      window.removeEventListener('popstate', follow)
      window.removeEventListener('hashchange', follow)
    }
  }, [turnTo])

  const setPage = useCallback(
    (asked: PageKey) => {
      const page = admittedPage(asked)
      if (page !== asked)
        showToast({ ok: false, title: 'Цей розділ вам не відкрито', text: NO_RIGHT_TEXT, about: 'page' })
      if (turnTo({ ...latest.current, page })) isHistoryStep.current = false
    },
    [turnTo],
  )
  const setMarketplace = useCallback(
    (marketplace: MarketplaceKey) => {
      if (turnTo({ ...latest.current, marketplace })) isHistoryStep.current = false
    },
    [turnTo],
  )
  // The first list of shops may change them before this page listens.
  const followChannels = useCallback(
    () => setMarketplace(openMarketplace(latest.current.marketplace)),
    [setMarketplace],
  )
  useKordyxEvent('channels-changed', followChannels)
  useEffect(followChannels, [followChannels])
  return { page, marketplace: shown, setPage, setMarketplace, isHistoryStep }
}
