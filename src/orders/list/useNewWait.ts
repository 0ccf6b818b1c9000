import { type PointerEvent, useEffect, useMemo, useReducer, useRef } from 'react'
import type { OrderRecord } from '../order'

/** Whoever has moved neither pointer nor focus for so long has let go of the table. */
const HAND_MS = 60_000

/**
 * A new order pushes all others down, and a press on its way would mark the neighbour: it waits while somebody's pointer or
 * focus is in the table, whose handlers are `hand`.
 */
export function useNewWait(rows: OrderRecord[], query: string) {
  const isHeld = useRef(false)
  const timer = useRef<number>(undefined)
  const last = useRef({ query, rows })
  const [released, draw] = useReducer((count: number) => count + 1, 0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: what has waited comes when the hand is gone
  const listed = useMemo(() => {
    const { query: before, rows: shown } = last.current
    const known = isHeld.current && before === query && shown[0] && new Set(shown.map(({ id }) => id))
    // What comes in below pushes nothing.
    const end = known ? rows.findLastIndex(({ id }) => known.has(id)) : 0
    const kept = known ? rows.filter(({ id }, place) => known.has(id) || place > end) : rows
    last.current = { query, rows: kept.length < rows.length ? kept : rows }
    return last.current.rows
  }, [rows, query, released])
  const waiting = rows.length - listed.length

  function letGo() {
    clearTimeout(timer.current)
    isHeld.current = false
    if (waiting > 0) draw()
  }
  const latest = useRef(letGo)
  latest.current = letGo
  useEffect(() => () => clearTimeout(timer.current), [])
  const hold = () => {
    isHeld.current = true
    clearTimeout(timer.current)
    timer.current = window.setTimeout(() => latest.current(), HAND_MS)
  }
  const hand = {
    onPointerMove: ({ pointerType }: PointerEvent) => pointerType !== 'touch' && hold(),
    onPointerLeave: letGo,
    onFocus: hold,
    onKeyDown: hold,
  }
  return { listed, waiting, showNew: letGo, hand }
}
