import { type MouseEvent, useLayoutEffect, useRef } from 'react'

/** Whoever has pressed nothing for so long only looks on, and wants to see what comes in above. */
const AT_WORK_MS = 300_000

/** What scrolls with the list: its dialog, or the page. */
function scrollerOf(list: Element | null): Element | null {
  if (!list) return document.scrollingElement
  const scrolls = list.scrollHeight > list.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(list).overflowY)
  return scrolls ? list : scrollerOf(list.parentElement)
}

interface Work {
  list: HTMLElement
  pressed: Element
  next: Element
  /** Where the two stand in the list. */
  places: number[]
  at: number
}
const placesOf = ({ list, pressed, next }: Omit<Work, 'places' | 'at'>) =>
  [pressed, next].map((row) => row.getBoundingClientRect().top - list.getBoundingClientRect().top)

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
    if (!known.next.isConnected || Date.now() - known.at > AT_WORK_MS) return letGo()
    // Whoever has removed a row and points there still goes on with the one that takes its place.
    if (!known.pressed.isConnected && !known.next.matches(':hover')) return letGo()
    const places = placesOf(known)
    const [wasPressed = 0, wasNext = 0] = known.places
    const [pressed = 0, next = 0] = places
    known.places = places
    // What the press has unfolded under its row is to be read, and a list that is sorted anew from its start.
    if (pressed === wasPressed || Math.abs(next - wasNext) > window.innerHeight / 3) return
    scrollerOf(known.list)?.scrollBy(0, next - wasNext)
  }, [rows])
  return {
    onClickCapture({ target, currentTarget: list, detail, nativeEvent }: MouseEvent<HTMLElement>) {
      // A key presses what has the focus, wherever that is, and a finger does not wait over the next row.
      const isTouch = nativeEvent instanceof PointerEvent && nativeEvent.pointerType === 'touch'
      if (detail === 0 || isTouch) return
      const pressed = [...list.children].find((row) => target instanceof Node && row.contains(target))
      if (!pressed) return
      const rows = { list, pressed, next: pressed.nextElementSibling ?? pressed }
      work.current = { ...rows, places: placesOf(rows), at: Date.now() }
      // A browser does the same while the list's first rows are out of sight: both together would be too much.
      list.style.setProperty('overflow-anchor', 'none')
    },
    onPointerLeave: letGo,
  }
}
