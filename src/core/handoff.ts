import { useEffect, useLayoutEffect, useRef } from 'react'
import { type KordyxEvents, onEvent, sendEvent } from './events'
import type { PageKey } from './shell'
import { readSession, removeSession, writeSession } from './storage'
import { timesStayed } from './unsaved'

/** The events by which one screen asks something of another that may not be on the page yet. */
type HandoffName =
  | 'open-order'
  | 'orders-filter'
  | 'chats-focus'
  | 'import-file'
  | 'finance-add'
  | 'mono-reconcile'
  | 'stock-search'
  | `apply-filter:${PageKey}`

/** Where a hand-off waits for its screen. */
interface Place<T> {
  put: (detail: T) => void
  /** Nothing once it is too old. */
  get: () => T | undefined
  /** Without it the hand-off stays for every screen that comes in time. */
  clear?: () => void
  /** The event only tells that something has been left here. */
  isEventNoAsking?: boolean
}

const FRESH_MS = 8_000
const isFresh = (at = 0, ms = FRESH_MS) => Date.now() - at < ms
const ifFresh = <T extends { at?: number }>(left: T | null | undefined) => (left && isFresh(left.at) ? left : undefined)
const stamped = <T>(detail: T) => ({ ...detail, at: Date.now() })

function inSession<T>(
  key: Parameters<typeof readSession>[0],
  toText: (detail: T) => string,
  fromText: (text: string) => T,
): Place<T> {
  return {
    put: (detail) => writeSession(key, toText(detail)),
    get() {
      const text = readSession(key)
      try {
        return text ? fromText(text) : undefined
      } catch {
        return undefined
      }
    },
    clear: () => removeSession(key),
  }
}

function inMemory<T>(): Place<T> {
  let left: (T & { at: number }) | undefined
  return { put: (detail) => (left = stamped(detail)), get: () => ifFresh(left), clear: () => (left = undefined) }
}

const pendingSearch = inSession('kx_pending_order_search', JSON.stringify, (text) => ({
  q: String(JSON.parse(text).q || ''),
}))

const PLACES: { [N in HandoffName]?: Place<KordyxEvents[N]> } = {
  'open-order': {
    ...pendingSearch,
    put(detail) {
      pendingSearch.put(detail)
      // The filter asked for before it would empty the search again.
      window.__kxOrdersFilter = undefined
    },
  },
  'stock-search': inSession(
    'kx_pending_search_stock',
    ({ q }) => q,
    (q) => ({ q }),
  ),
  'apply-filter:products': inSession(
    'kx_pending_filter_products',
    ({ key }) => key,
    (key) => ({ key }),
  ),
  'orders-filter': {
    put: (detail) => (window.__kxOrdersFilter = stamped(detail)),
    get: () => ifFresh(window.__kxOrdersFilter),
  },
  'chats-focus': {
    put: (detail) => (window.__kxChatsFilter = stamped(detail)),
    get: () => ifFresh(window.__kxChatsFilter),
  },
  'import-file': {
    put: (detail) => (window.__kxImportFile = stamped(detail)),
    get: () => ifFresh(window.__kxImportFile),
    clear: () => (window.__kxImportFile = undefined),
  },
  'finance-add': {
    put: () => (window.__kxFinanceAdd = Date.now()),
    get: () => (isFresh(window.__kxFinanceAdd, 10_000) ? {} : undefined),
    clear: () => (window.__kxFinanceAdd = undefined),
    isEventNoAsking: true,
  },
}

function placeOf<N extends HandoffName>(name: N): Place<KordyxEvents[N]> {
  const place = PLACES[name] ?? inMemory<KordyxEvents[N]>()
  Object.assign(PLACES, { [name]: place })
  return place
}

/** By then the shell has heard of the new address, and somebody with unsaved text has said whether he stays. */
const LEAVING_MS = 140

/** Goes where something has been left. If typed text keeps the page, it is taken back: no later visit must find it. */
export function leaveFor(goThere: () => void, takeBack?: () => void, onGone?: () => void) {
  const before = timesStayed()
  goThere()
  setTimeout(() => (timesStayed() === before ? onGone?.() : takeBack?.()), LEAVING_MS)
}

/** The last detail sent under each name, and those that a screen found on mounting: their events are no news to it. */
const lastSent = new Map<HandoffName, object>()
const taken = new WeakSet<object>()

/** Asks something of a screen that may be on the page already, or come only with `goThere`, however late. */
export function handOff<N extends HandoffName>(name: N, detail: KordyxEvents[N], goThere = () => {}) {
  const sent = { ...detail }
  placeOf(name).put(sent)
  lastSent.set(name, sent)
  leaveFor(goThere, placeOf(name).clear, () => sendEvent<HandoffName>(name, sent))
}

/** What waits for a screen's first state, so that its first request is the right one. Only `useHandoff` takes it away. */
export const awaitedHandoff = <N extends HandoffName>(name: N) => placeOf(name).get()

let isScreenLeaving = false

/** For the shell: the screen on the page only waits for its successor, to which the hand-offs belong. */
export function useScreenLeaving(isLeaving: boolean) {
  useLayoutEffect(() => {
    isScreenLeaving = isLeaving
  }, [isLeaving])
}

/** Applies what was left before the screen came, and whatever is handed to it while it stays. */
export function useHandoff<N extends HandoffName>(name: N, apply: (detail: KordyxEvents[N]) => void) {
  const latest = useRef(apply)
  latest.current = apply
  useEffect(() => {
    const place = placeOf(name)
    function take(detail: KordyxEvents[N]) {
      place.clear?.()
      latest.current(detail)
    }

    const awaited = place.get()
    if (awaited && !isScreenLeaving) {
      taken.add(lastSent.get(name) ?? awaited)
      take(awaited)
    }

    return onEvent(name, (detail) => {
      // A sender outside our code may leave out the detail.
      if (isScreenLeaving || taken.has(detail) || (place.isEventNoAsking && !place.get())) return
      take({ ...detail })
    })
  }, [name])
}
