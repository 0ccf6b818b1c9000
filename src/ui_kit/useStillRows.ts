import { type PointerEvent, useLayoutEffect, useRef } from 'react'

/** Whoever has pressed nothing for so long only looks on, and wants to see what comes in above. */
const AT_WORK_MS = 300_000

/** Scrolls what the list stands in: its dialog, or the page. */
function scrollPast(way: number, list: Element) {
  const { parentElement: outer, scrollHeight, clientHeight } = list
  if (!outer) return window.scrollBy(0, way)
  const scrolls = scrollHeight > clientHeight + 1 && /auto|scroll/.test(getComputedStyle(list).overflowY)
  if (!scrolls) return scrollPast(way, outer)
  // The page may be zoomed: a part of it scrolls by its own pixels, the window by those that are seen.
  list.scrollBy(0, way / ((list as { currentCSSZoom?: number }).currentCSSZoom ?? 1))
}

/** Where rows stand in their list. */
const placesIn = (list: Element, rows: Element[]) =>
  rows.map((row) => ({ row, place: row.getBoundingClientRect().top - list.getBoundingClientRect().top }))

interface Work {
  list: HTMLElement
  next: Element
  /** Of the pressed row and the next one. */
  places: ReturnType<typeof placesIn>
  at: number
}

/**
 * Whoever presses a button in one row after another finds the next row where it stood: what comes in above it, or goes,
 * is scrolled past. Gives the list its handlers.
 */
export function useStillRows(rows: unknown) {
  const work = useRef<Work>(undefined)
  function letGo() {
    work.current?.list.style.removeProperty('overflow-anchor')
    work.current = undefined
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: other rows move those that stay
  useLayoutEffect(() => {
    const known = work.current
    if (!known) return
    const { list, next, at } = known
    if (!next.isConnected || Date.now() - at > AT_WORK_MS) return letGo()
    const before = known.places.filter(({ row }) => row.isConnected)
    // Whoever has removed a row and points there still goes on with the one that takes its place.
    const isAtNext = before.length === known.places.length || next.matches(':hover')
    known.places = placesIn(
      list,
      before.map(({ row }) => row),
    )
    // What unfolds under the pressed row is to be read: it moves only the next one.
    const way = known.places
      .map(({ place }, which) => place - (before[which]?.place ?? place))
      .reduce((least, one) => (Math.abs(one) < Math.abs(least) ? one : least))
    // A list that is sorted anew is read from its start.
    if (isAtNext && Math.abs(way) < window.innerHeight / 3) scrollPast(way, list)
  }, [rows])
  return {
    // Not at the click: older Safaris don't tell there that it was a finger, which does not wait over the next row.
    onPointerDownCapture({ target, currentTarget: list, pointerType }: PointerEvent<HTMLElement>) {
      if (pointerType === 'touch') return
      const pressed = [...list.children].find((row) => target instanceof Node && row.contains(target))
      if (!pressed) return
      const next = pressed.nextElementSibling ?? pressed
      work.current = { list, next, places: placesIn(list, [pressed, next]), at: Date.now() }
      // A browser does the same while the list's first rows are out of sight: both together would be too much.
      list.style.setProperty('overflow-anchor', 'none')
    },
    onPointerLeave: letGo,
  }
}
