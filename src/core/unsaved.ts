import { createContext, use, useCallback, useLayoutEffect, useRef, useState } from 'react'
import { isAppOpening, watchAppLinks } from './appLinks'

/**
 * What would be lost with the page, dialog or tab that it stands in, and the question that every way out of these asks.
 * A form says that it is unsaved by `useUnsaved` or `useUnsavedText`; dialogs do it by themselves. What is written in
 * passing is kept instead, and asks nothing: see `kept.ts`.
 */

/** What leaves the screen as one: the page, a dialog, a tab. */
export interface Place {
  within: Place | null
}
const WORKSPACE: Place = { within: null }
/** The body between menu and header. What events open over it stays when the page changes. */
export const PAGE: Place = { within: WORKSPACE }
/** For what no way out loses but a reload and closing the tab: a field that saves itself when it is left, and what is kept. */
export const TAB: Place = { within: null }
export const PlaceContext = createContext<Place>(WORKSPACE)

/** A place of its own inside the one around; hand it on through `PlaceContext`. */
export function useOwnPlace(isUnsaved: IsUnsaved = false): Place {
  const within = use(PlaceContext)
  const [place] = useState<Place>({ within })
  useUnsaved(isUnsaved, place)
  return place
}

// What is unsaved ----------------------------------------------------------------------------------------------------

interface UnsavedPart {
  place: Place
  /** Asked at the way out. */
  isUnsaved: () => boolean
}
const parts = new Set<UnsavedPart>()

/** For what outlives its component; the rest says `useUnsaved`. Returns the function that takes it away again. */
export function addUnsaved(part: UnsavedPart): () => void {
  parts.add(part)
  window.addEventListener('beforeunload', askBeforeUnload)
  watchAppLinks()
  return () => {
    parts.delete(part)
    if (!parts.size) window.removeEventListener('beforeunload', askBeforeUnload)
  }
}
const askBeforeUnload = (event: Event) => !isAppOpening(event) && hasUnsaved() && event.preventDefault()

/** A function is asked at the way out. */
export type IsUnsaved = boolean | (() => boolean | undefined)

/** Says that leaving the page or dialog around would lose something typed. */
export function useUnsaved(answer: IsUnsaved, own?: Place) {
  const around = use(PlaceContext)
  const place = own ?? around
  const latest = useRef(answer)
  latest.current = answer
  const mayBe = Boolean(answer)
  useLayoutEffect(() => {
    const isUnsaved = () => Boolean(latest.current instanceof Function ? latest.current() : latest.current)
    if (mayBe) return addUnsaved({ place, isUnsaved })
  }, [mayBe, place])
}

const isWithin = (one: Place | null, place: Place): boolean =>
  one !== null && (one === place || isWithin(one.within, place))
export const unsavedIn = (place?: Place) =>
  [...parts].filter((one) => (!place || isWithin(one.place, place)) && one.isUnsaved())
/** Whether the way out of a place would ask; without one, whether a reload would lose something. */
export const hasUnsaved = (place?: Place): boolean => unsavedIn(place).length > 0

// The ways out -------------------------------------------------------------------------------------------------------

/** Asked before something typed goes with its form. */
export const isLossAccepted = () => window.confirm('Закрити без збереження? Введене буде втрачено.')

let isRefused = false
let refusals = 0
/** Grows whenever somebody says that he stays. */
export const timesStayed = () => refusals

/** For every way out: asks when it would lose something typed. One press may leave in several steps, and asks once. */
export const mayLeave = (place: Place): boolean => mayLose(place)
/** The way out of the page or dialog around: a tab, a row or a step asks it before it takes the place of another. */
export function useMayLeave(): () => boolean {
  const place = use(PlaceContext)
  return useCallback(() => mayLeave(place), [place])
}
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
  const lost = unsavedIn(place)
  if (!lost.length) return true
  if (isRefused) return false
  if (isLossAccepted()) {
    for (const one of lost) parts.delete(one)
    return true
  }
  isRefused = true
  refusals++
  queueMicrotask(() => (isRefused = false))
  return false
}
