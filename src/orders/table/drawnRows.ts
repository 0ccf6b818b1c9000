/** While nothing moves. Smaller steps would take longer in all: each has the whole page painted. */
export const STEP_ROWS = 6
/** While the page scrolls, a step may take one frame. */
const FRAME_MS = 16

export const places = (count: number) => [...Array(count).keys()]

interface Moment {
  /** The places of the rows at the window's edges. */
  first: number
  last: number
  isTyping: boolean
  isScrolling: boolean
  /** Rows that pass in a millisecond. */
  speed: number
  /** What a row took in the last step. */
  rowMs: number
}

/** The rows of the next step: those in the window from the top down, then the nearest. */
export function nextRows(missing: ReadonlySet<number>, { first, last, isTyping, isScrolling, speed, rowMs }: Moment) {
  // They fly by faster than this device draws them: nobody would see them, and the movement would stutter.
  if (speed * rowMs > 0.5) return []
  const distance = (row: number) => Math.max(first - row, row - last, 0)
  const nearest = [...missing].sort((a, b) => distance(a) - distance(b) || a - b)
  // However slow the device, at least one: at a reader's pace that keeps ahead of the window.
  if (isScrolling) return nearest.slice(0, Math.max(1, Math.min(Math.floor(FRAME_MS / rowMs), STEP_ROWS)))
  const inWindow = nearest.filter((row) => distance(row) === 0)
  // A key press never waits for rows that nobody sees.
  return inWindow.length > 0 || isTyping ? inWindow : nearest.slice(0, STEP_ROWS)
}

/** The place of a row that is drawn, or of `gap` rows in a run that are not. */
interface RowRun {
  at: number
  gap: number
}
export function rowRuns(count: number, missing: ReadonlySet<number>): RowRun[] {
  const runs: RowRun[] = []
  for (const at of places(count)) {
    const last = runs.at(-1)
    if (missing.has(at) && last?.gap) last.gap++
    else runs.push({ at, gap: missing.has(at) ? 1 : 0 })
  }
  return runs
}
