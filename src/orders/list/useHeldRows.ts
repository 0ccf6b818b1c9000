import { type FocusEvent, type PointerEvent, useEffect, useMemo, useReducer, useRef } from 'react'
import type { OrderRecord } from '../order'
import { leftRows } from '../orderListData'
import { useLiveSet } from './selection'
import { heldRows } from './sortRows'

/** Whoever has moved neither pointer nor focus for so long only looks on. */
const LOOKS_MS = 60_000
/** Whoever has pressed something packs that order, and comes back to the next one. */
const WORKS_MS = 10 * 60_000

/**
 * While somebody's pointer or focus is in the table, whose handlers are `hand`, each row stays where it stands: else a
 * press on its way would meet the neighbour. What has left the list goes, and what is new above comes, once the hand has
 * gone. `list` tells one list from another.
 */
export function useHeldRows(rows: OrderRecord[], list: string) {
  const heldUntil = useRef(0)
  const timer = useRef<number>(undefined)
  const last = useRef({ list, rows })
  const left = useLiveSet(leftRows)
  const [released, draw] = useReducer((count: number) => count + 1, 0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the rows that were held are others once the hand has gone
  const listed = useMemo(() => {
    const isHeld = heldUntil.current > 0 && last.current.list === list
    last.current = { list, rows: isHeld ? heldRows(last.current.rows, rows, left) : rows }
    return last.current.rows
  }, [rows, list, left, released])

  useEffect(() => {
    const gone = listed.filter((row) => !rows.includes(row))
    const unread = gone.filter((row) => !leftRows.has(row))
    leftRows.set(gone)
    if (unread.length > 0) void import('../orderWrites').then(({ readLeftRows }) => readLeftRows(unread))
  }, [listed, rows])

  function letGo() {
    clearTimeout(timer.current)
    heldUntil.current = 0
    if (listed !== rows) draw()
  }
  const latest = useRef(letGo)
  latest.current = letGo
  useEffect(() => () => clearTimeout(timer.current), [])
  function hold(ms: number) {
    const now = Date.now()
    heldUntil.current = Math.max(heldUntil.current, now + ms)
    clearTimeout(timer.current)
    timer.current = window.setTimeout(() => latest.current(), heldUntil.current - now)
  }
  const look = () => hold(LOOKS_MS)
  const hand = {
    onPointerMove: look,
    onFocus: look,
    onKeyDown: look,
    // A finger leaves with each press, before that counts.
    onPointerDown: ({ pointerType }: PointerEvent) => hold(pointerType === 'touch' ? LOOKS_MS : WORKS_MS),
    onPointerLeave: ({ pointerType }: PointerEvent) => pointerType !== 'touch' && letGo(),
    // A finger, or whoever works by keyboard, goes on elsewhere.
    onBlur: ({ currentTarget: table, relatedTarget: next }: FocusEvent) =>
      next && !table.contains(next) && !table.matches(':hover') && letGo(),
  }
  return { listed, waiting: rows.filter((row) => !listed.includes(row)).length, showNew: letGo, hand }
}
