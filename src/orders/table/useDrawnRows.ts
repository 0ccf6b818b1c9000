import { type RefObject, startTransition, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { afterFrame, whenIdle } from '@/core/loading/idle'
import { nextRows, places, rowRuns, STEP_ROWS } from './drawnRows'
import { userPace } from './userPace'

/** As in the style sheet. */
export const ROW_HEIGHT = 49
/** What stands above the rows, and how much smaller the page is drawn. */
const HEAD_HEIGHT = 280
const ZOOM = 0.9
/** As many as the window has room for. */
export const firstRows = () => Math.max(STEP_ROWS, Math.ceil((window.innerHeight - HEAD_HEIGHT) / (ROW_HEIGHT * ZOOM)))

/** How long a step waits for the browser to have time, at most. Rows that leave are in nobody's way. */
const COMING_WAIT = 100
const LEAVING_WAIT = 1000

/** Where the window is and how fast it moves, in rows. */
function windowOver(table: HTMLElement, count: number) {
  const { top, height } = table.getBoundingClientRect()
  const size = height / count
  const pace = userPace()
  // The table's head and foot are reckoned as rows here: two more on either side make up for that.
  return { ...pace, speed: pace.speed / size, first: -top / size - 2, last: (window.innerHeight - top) / size + 2 }
}

/** Which rows of a page are drawn: those that fill the window at once, the others in steps, when the browser has time. */
export function useDrawnRows(table: RefObject<HTMLElement | null>, count: number, isLeaving: boolean) {
  // The missing ones, not the drawn ones: an order that a poll adds to a whole list is there at once.
  const [missing, setMissing] = useState<ReadonlySet<number>>(() => new Set(places(count).slice(firstRows())))
  const lastStep = useRef({ rows: count - missing.size, start: performance.now() })

  useLayoutEffect(() => {
    if (isLeaving || missing.size === 0) return
    const drawing = performance.now() - lastStep.current.start
    function step(rowMs: number) {
      const next = table.current ? nextRows(missing, { ...windowOver(table.current, count), rowMs }) : []
      if (next.length === 0) {
        cancel = afterFrame(() => step(rowMs))
        return
      }
      lastStep.current = { rows: next.length, start: performance.now() }
      startTransition(() => setMissing(new Set([...missing].filter((row) => !next.includes(row)))))
    }
    let cancel = afterFrame((painting) => {
      cancel = whenIdle(() => step((drawing + painting) / lastStep.current.rows), COMING_WAIT)
    })
    return () => cancel()
  }, [table, count, missing, isLeaving])

  useEffect(() => {
    if (!isLeaving) return
    const drawn = places(count).filter((row) => !missing.has(row))
    if (drawn.length === 0) return
    const rest = new Set([...missing, ...drawn.slice(-STEP_ROWS)])
    return whenIdle(() => startTransition(() => setMissing(rest)), LEAVING_WAIT)
  }, [count, missing, isLeaving])

  return rowRuns(count, missing)
}
