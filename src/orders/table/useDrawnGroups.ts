import { type RefObject, startTransition, useEffect, useState } from 'react'
import { whenIdle } from '@/core/idle'

/** As in the style sheet. */
export const ROW_HEIGHT = 49
/** Rows that are drawn together. */
export const GROUP = 6

/** What stands above the rows, and how much smaller the page is drawn. */
const HEAD_HEIGHT = 280
const ZOOM = 0.9
/** As many as the window has room for. */
function firstGroups() {
  const rows = (window.innerHeight - HEAD_HEIGHT) / (ROW_HEIGHT * ZOOM)
  return new Set(Array(Math.max(2, Math.ceil(rows / GROUP))).keys())
}
/** Long enough for the next key press of somebody who searches. */
const REST_MS = 600
/** Rows that leave are in nobody's way: scrolling comes first. */
const LEAVE_MS = 1000
/** Scrolling seems to stutter when a frame takes longer. */
const SMOOTH_MS = 30

/** How long the last step held up the page. Until one is measured, the device is taken for a slow one. */
let lastStep = Number.POSITIVE_INFINITY
function measureStep() {
  const start = performance.now()
  requestAnimationFrame(() => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => {
      lastStep = performance.now() - start
    }
    port2.postMessage(null)
  })
}

/** Those in the window that are missing, else the missing one that is nearest to it. */
function nextGroups(table: HTMLElement, rows: number, drawn: ReadonlySet<number>) {
  const { top, bottom } = table.getBoundingClientRect()
  const size = ((bottom - top) / rows) * GROUP
  const [first, last] = [-top / size - 1, (window.innerHeight - top) / size]
  const distance = (group: number) => Math.max(first - group, group - last, 0)
  const missing = [...Array(Math.ceil(rows / GROUP)).keys()].filter((group) => !drawn.has(group))
  const inView = missing.filter((group) => distance(group) === 0)
  const nearest = missing.toSorted((a, b) => distance(a) - distance(b)).slice(0, 1)
  return inView.length > 0 ? { next: inView, isInView: true } : { next: nearest, isInView: false }
}

/**
 * Which groups of a long page to draw. Another query shows its first ones at once, the others follow one at a time when
 * nothing else happens. So typing never waits for rows that nobody sees; and where a few rows take too long for a smooth
 * movement, scrolling doesn't wait for them either: they come when it rests. Those of a list that leaves go the same way.
 */
export function useDrawnGroups(
  table: RefObject<HTMLElement | null>,
  rows: number,
  query: string,
  isLeaving: boolean,
): ReadonlySet<number> {
  const [state, setState] = useState(() => ({ query, drawn: firstGroups(), wait: 0 }))
  if (state.query !== query) setState({ query, drawn: firstGroups(), wait: state.query ? REST_MS : 0 })
  const { drawn, wait } = state
  const isDone = isLeaving ? drawn.size === 0 : drawn.size * GROUP >= rows

  useEffect(() => {
    if (isDone) return
    const step = () => {
      if (isLeaving) startTransition(() => setState({ query, drawn: new Set([...drawn].slice(0, -1)), wait: 0 }))
      if (isLeaving || !table.current) return
      const { next, isInView } = nextGroups(table.current, rows, drawn)
      measureStep()
      startTransition(() => setState({ query, drawn: new Set([...drawn, ...next]), wait: isInView ? REST_MS : 0 }))
    }
    let cancel = () => {}
    const stepIn = (ms: number) => {
      cancel()
      const timer = setTimeout(() => {
        cancel = whenIdle(step, 300)
      }, ms)
      cancel = () => clearTimeout(timer)
    }
    const handleScroll = () => stepIn(isLeaving ? LEAVE_MS : lastStep > SMOOTH_MS ? 120 : 0)
    const handleKey = () => stepIn(REST_MS)
    stepIn(wait)
    window.addEventListener('scroll', handleScroll, { passive: true })
    window.addEventListener('keydown', handleKey, { passive: true })
    return () => {
      cancel()
      window.removeEventListener('scroll', handleScroll)
      window.removeEventListener('keydown', handleKey)
    }
  }, [table, rows, query, drawn, wait, isDone, isLeaving])

  return drawn
}
