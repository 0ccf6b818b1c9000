import { createContext, use, useCallback, useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react'
import { makeHearers } from './hearers'
import { storedUser } from './session'
import { readSession, removeKey, removeSession, storedKeys } from './storage'

/**
 * What somebody has typed and not saved, and the question that every way out asks. There are two ways to keep it:
 * a form that is finished or thrown away holds its text (`useUnsaved`, `useHeldText`; dialogs do it by themselves),
 * and what is written in passing waits for its writer (`useKept`).
 */

/** What leaves the screen as one: the page, a dialog, a tab. */
export interface Place {
  within: Place | null
}
const WORKSPACE: Place = { within: null }
/** The body between menu and header. What events open over it stays when the page changes. */
export const PAGE: Place = { within: WORKSPACE }
export const PlaceContext = createContext<Place>(WORKSPACE)

interface Holder {
  place: Place
  isUnsaved: () => boolean
}
const holders = new Set<Holder>()

/** For what outlives its component; the rest says `useUnsaved`. */
export function hold(holder: Holder): () => void {
  holders.add(holder)
  window.addEventListener('beforeunload', askBeforeUnload)
  window.addEventListener('click', noteAppLink, true)
  return () => {
    holders.delete(holder)
    if (!holders.size) window.removeEventListener('beforeunload', askBeforeUnload)
  }
}
const askBeforeUnload = (event: Event) =>
  event.timeStamp - appCalledAt > APP_STARTS_MS && isAnythingUnsaved() && event.preventDefault()

/** A call or a chat goes to an application. The browser asks as if the page went too, but it stays. */
let appCalledAt = Number.NEGATIVE_INFINITY
const APP_STARTS_MS = 1_000
function noteAppLink({ target, timeStamp }: Event) {
  const link = target instanceof Element && target.closest('a')
  // ":" is a link without an address.
  if (link && !/^(http|blob|:)/.test(link.protocol)) appCalledAt = timeStamp
}
export function openApp(address: string) {
  appCalledAt = performance.now()
  location.href = address
}

const isWithin = (one: Place | null, place: Place): boolean =>
  one !== null && (one === place || isWithin(one.within, place))
const holdersIn = (place?: Place) =>
  [...holders].filter((one) => (!place || isWithin(one.place, place)) && one.isUnsaved())

/** Whether a way out would ask. */
export const isHolding = (place: Place): boolean => holdersIn(place).length > 0

/** Whether a reload would lose something. */
export const isAnythingUnsaved = (): boolean => holdersIn().length > 0

/** For what no way out loses but a reload and closing the tab: a field that saves itself when it is left, and what is kept. */
export const TAB: Place = { within: null }

/** Asked before something typed goes with its form. */
export const isLossAccepted = () => window.confirm('Закрити без збереження? Введене буде втрачено.')

let isRefused = false
let refusals = 0
/** Grows whenever somebody says that he stays. */
export const timesStayed = () => refusals

/** For every way out: asks when it would lose something typed. One press may leave in several steps, and asks once. */
export const mayLeave = (place: Place): boolean => mayLose(place)
/**
 * Before another session or shop is stored and the page loads anew: whoever stays keeps the one that is on screen. A call
 * in the browser, a file on its way, receipts one after another or an AI at its task would end with the page.
 */
export const mayReload = (): boolean =>
  (!window.__kxBusy || window.confirm('Зараз триває дзвінок або інша робота, і це її перерве. Продовжити?')) &&
  mayLose()

function mayLose(place?: Place): boolean {
  const field = document.activeElement
  // Back and Escape don't leave the field first, by which it would save itself.
  if (field instanceof HTMLElement && field.dataset.kept === 'true') field.blur()
  const lost = holdersIn(place)
  if (!lost.length) return true
  if (isRefused) return false
  if (isLossAccepted()) {
    for (const one of lost) holders.delete(one)
    return true
  }
  isRefused = true
  refusals++
  queueMicrotask(() => (isRefused = false))
  return false
}

/** The way out of the page or dialog around: a tab, a row or a step asks it before it takes the place of another. */
export function useMayLeave(): () => boolean {
  const place = use(PlaceContext)
  return useCallback(() => mayLeave(place), [place])
}

/** A place of its own inside the one around; hand it on through `PlaceContext`. */
export function useOwnPlace(isUnsaved: Answer = false): Place {
  const within = use(PlaceContext)
  const [place] = useState<Place>({ within })
  useUnsaved(isUnsaved, place)
  return place
}

/** A function is asked at the way out. */
export type Answer = boolean | (() => boolean | undefined)

/** Says that leaving the page or dialog around would lose something typed. */
export function useUnsaved(answer: Answer, own?: Place) {
  const around = use(PlaceContext)
  const place = own ?? around
  const latest = useRef(answer)
  latest.current = answer
  const mayBe = Boolean(answer)
  useLayoutEffect(() => {
    const isUnsaved = () => Boolean(latest.current instanceof Function ? latest.current() : latest.current)
    if (mayBe) return hold({ place, isUnsaved })
  }, [mayBe, place])
}

const kept = new Map<string, unknown>()
/**
 * The key of what may not leave this page: it holds a password or a key, or is on its way. A new version of the page
 * takes along whatever else is kept.
 */
export const onlyHere = (key = '') => `here:${key}`
const readers = makeHearers()
let isCarried = false
const keeper: Holder = { place: TAB, isUnsaved: () => kept.size > 0 && !isCarried }

/** Its functions come with `beforeReload.ts`, once the first screen is drawn. */
export const reloading: {
  carry?: (kept: ReadonlyMap<string, unknown>) => boolean
  /** Whose texts these are: his session may be gone by the time they are carried along. */
  writer?: number
  newVersion?: string
  tellSessionOver?: () => void
  tellMissingPart?: (problem: unknown) => void
} = {}

/**
 * Before the page loads itself anew: what waits for its writer goes along, and nobody has to be asked. False when
 * something typed would be lost.
 */
export function carryKept(): boolean {
  if (holdersIn().every((one) => one === keeper)) isCarried ||= kept.size > 0 && reloading.carry?.(kept) === true
  return !isAnythingUnsaved()
}
/** Once its writer is known, who may have had to sign in again. */
export function takeUpKept() {
  const carried = readSession('kx_carried')
  const user = storedUser()?.id
  reloading.writer = user
  if (!carried || !user) return
  removeSession('kx_carried')
  const [writer, ...texts] = JSON.parse(carried)
  if (writer === user) for (const [key, value] of texts) keep(key, value)
}

export const keptAt = <T>(key: string) => kept.get(key) as T | undefined
/** `undefined` drops it. */
export function keep(key: string, value: unknown) {
  if (value === undefined) kept.delete(key)
  else kept.set(key, value)
  hold(keeper)
  readers.tell()
}

/** Hears when a session has ended without a reload. */
export const forgetting = makeHearers()
/** For such a session: the next person finds nothing of the last. */
export function forgetKept() {
  forgetting.tell()
  kept.clear()
  for (const key of storedKeys('kx_left:')) removeKey(key)
  readers.tell()
}

/**
 * Like `useState`, for what is written in passing: a reply, a note, a template. It waits under its record's key until
 * its field is there again, so no way out needs a question. The third part drops it, once it is saved or given up;
 * given what was saved, it leaves what was typed since.
 */
export function useKept<T>(key: string, start: T) {
  const read = () => keptAt<T>(key)
  const value = useSyncExternalStore(readers.listen, read, read)
  function setValue(next: T | ((now: T) => T)) {
    const value = next instanceof Function ? next(read() ?? start) : next
    keep(key, JSON.stringify(value) === JSON.stringify(start) ? undefined : value)
  }
  function drop(saved?: T) {
    if (saved === undefined || read() === saved) keep(key, undefined)
  }
  return [value ?? start, setValue, drop] as const
}

/** What has something kept under keys with this beginning: the "7" of "note:7" for "note:". */
export function useKeptNames(beginning: string): string[] {
  const read = () =>
    JSON.stringify([...kept.keys()].flatMap((key) => (key.startsWith(beginning) ? key.slice(beginning.length) : [])))
  return JSON.parse(useSyncExternalStore(readers.listen, read, read))
}
