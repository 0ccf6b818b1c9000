import { createContext, use, useCallback, useLayoutEffect, useState, useSyncExternalStore } from 'react'

/**
 * What somebody has typed and not saved, and the question that every way out asks. There are two ways to keep it:
 * a form that is finished or thrown away holds its text (`useUnsaved`, `useTypedText`; dialogs do it by themselves),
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

function hold(holder: Holder): () => void {
  holders.add(holder)
  window.addEventListener('beforeunload', askBeforeUnload)
  return () => {
    holders.delete(holder)
    if (!holders.size) window.removeEventListener('beforeunload', askBeforeUnload)
  }
}
const askBeforeUnload = (event: Event) => isAnythingUnsaved() && event.preventDefault()

const isWithin = (one: Place | null, place: Place): boolean =>
  one !== null && (one === place || isWithin(one.within, place))

/** Whether a reload would lose something. */
export const isAnythingUnsaved = (): boolean => [...holders].some((one) => one.isUnsaved())

/** Asked before something typed goes with its form. */
export const isLossAccepted = () => window.confirm('Закрити без збереження? Введене буде втрачено.')

let isRefused = false
/** For every way out: asks when it would lose something typed. One press may leave in several steps, and asks once. */
export function mayLeave(place: Place): boolean {
  const lost = [...holders].filter((one) => isWithin(one.place, place) && one.isUnsaved())
  if (!lost.length) return true
  if (isRefused) return false
  if (isLossAccepted()) {
    for (const one of lost) holders.delete(one)
    return true
  }
  isRefused = true
  queueMicrotask(() => (isRefused = false))
  return false
}

/** The way out of the page or dialog around: a tab, a row or a step asks it before it takes the place of another. */
export function useMayLeave(): () => boolean {
  const place = use(PlaceContext)
  return useCallback(() => mayLeave(place), [place])
}

/** A place of its own inside the one around; hand it on through `PlaceContext`. */
export function useOwnPlace(isUnsaved = false): Place {
  const within = use(PlaceContext)
  const [place] = useState<Place>({ within })
  useUnsaved(isUnsaved, place)
  return place
}

/** Says that leaving the page or dialog around would lose something typed. */
export function useUnsaved(isUnsaved: boolean, own?: Place) {
  const around = use(PlaceContext)
  const place = own ?? around
  useLayoutEffect(() => {
    if (isUnsaved) return hold({ place, isUnsaved: () => true })
  }, [isUnsaved, place])
}

const TEXT_FIELD =
  'textarea, input:not([type="search"], [inputmode="search"], [role="combobox"], [type="checkbox"], [type="radio"], [type="file"], [type="range"])'
type TextField = HTMLInputElement | HTMLTextAreaElement

/**
 * Holds whatever is typed into the fields of an element, as long as it is there and differs from what stood there
 * before. Searches don't count, nor does what lies in `data-kept`: that saves itself, or waits.
 */
export function holdTypedText(element: HTMLElement, place: Place): () => void {
  const before = new Map<TextField, string>()
  const fieldOf = ({ target }: { target: EventTarget | null }) =>
    target instanceof Element && target.matches(TEXT_FIELD) ? (target as TextField) : null
  let text = fieldOf({ target: document.activeElement })?.value ?? ''
  const holder: Holder = {
    place,
    isUnsaved: () =>
      [...before].some(([field, text]) => field.isConnected && field.value !== text && !field.closest('[data-kept]')),
  }
  const listeners = new AbortController()
  const { signal } = listeners
  element.addEventListener('focusin', (event) => (text = fieldOf(event)?.value ?? ''), { signal })
  element.addEventListener(
    'input',
    (event) => {
      const field = fieldOf(event)
      if (!field) return
      if (!before.has(field)) before.set(field, text)
      hold(holder)
    },
    { signal },
  )
  return () => {
    listeners.abort()
    holders.delete(holder)
  }
}

/** The `ref` of a form on a page that goes, or empties its fields, once it is saved. */
export function useTypedText() {
  const place = use(PlaceContext)
  return useCallback((form: HTMLElement | null) => (form ? holdTypedText(form, place) : undefined), [place])
}

const kept = new Map<string, unknown>()
const readers = new Set<() => void>()
/** In no place that anybody leaves: only a reload would lose it. */
const keeper: Holder = { place: { within: null }, isUnsaved: () => kept.size > 0 }

/**
 * Like `useState`, for what is written in passing: a reply, a note, a template. It waits under its record's key until
 * its field is there again, so no way out needs a question. `undefined` drops it: once it is saved, or given up.
 */
export function useKept<T>(key: string) {
  const value = useSyncExternalStore(subscribe, () => kept.get(key) as T | undefined)
  const setValue = useCallback(
    (next: T | undefined | ((now: T | undefined) => T | undefined)) => {
      const value = next instanceof Function ? next(kept.get(key) as T | undefined) : next
      if (value === undefined) kept.delete(key)
      else kept.set(key, value)
      hold(keeper)
      for (const read of readers) read()
    },
    [key],
  )
  return [value, setValue] as const
}
function subscribe(reader: () => void) {
  readers.add(reader)
  return () => void readers.delete(reader)
}
