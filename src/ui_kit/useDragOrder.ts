import { type PointerEvent, useRef, useState } from 'react'
import { move } from './movement'

const GLIDE = { duration: 180, easing: 'cubic-bezier(0.22, 1, 0.36, 1)' }

/**
 * Lets the rows of a column change places by dragging a handle. The list has only these rows as children; every change
 * of places is reported at once.
 */
export function useDragOrder<T>(order: readonly T[], onOrder: (order: T[]) => void) {
  const list = useRef<HTMLUListElement>(null)
  const [dragged, setDragged] = useState<T>()
  const latest = useRef({ order, onOrder })
  latest.current = { order, onOrder }

  function handlePress(item: T, event: PointerEvent<HTMLElement>) {
    const column = list.current
    const row = column?.children[order.indexOf(item)]
    if (!column || !(row instanceof HTMLElement) || event.button !== 0) return
    event.preventDefault()
    setDragged(item)
    // The page may be zoomed: pointers count in the window's pixels, places in the page's.
    const zoom = (row as { currentCSSZoom?: number }).currentCSSZoom ?? 1
    const held = event.clientY - row.getBoundingClientRect().top
    /** Where the dragged row is now, counted like `offsetTop`, which knows nothing of rows that still glide. */
    const placeAt = (clientY: number) => {
      const top = (clientY - held - column.getBoundingClientRect().top) / zoom
      return column.offsetTop + Math.max(0, Math.min(top, column.offsetHeight - row.offsetHeight))
    }
    const follow = (clientY: number) => {
      row.style.transform = `translateY(${placeAt(clientY) - row.offsetTop}px)`
      row.scrollIntoView({ block: 'nearest' })
    }

    const drag = ({ clientY }: globalThis.PointerEvent) => {
      follow(clientY)
      const { order: now, onOrder: report } = latest.current
      const from = now.indexOf(item)
      const top = placeAt(clientY)
      const others = ([...column.children] as HTMLElement[]).filter((one) => one !== row)
      // A neighbour gives way once the dragged row covers its middle.
      const to = others.filter((one, index) => {
        const edge = index < from ? top : top + row.offsetHeight
        return one.offsetTop + one.offsetHeight / 2 < edge
      }).length
      if (to === from) return
      const next = now.filter((one) => one !== item)
      next.splice(to, 0, item)
      const before = others.map((one) => one.getBoundingClientRect().top)
      report(next)
      requestAnimationFrame(() => {
        follow(clientY)
        for (const [index, one] of others.entries()) {
          const way = ((before[index] ?? 0) - one.getBoundingClientRect().top) / zoom
          if (way) move(one, [{ transform: `translateY(${way}px)` }, { transform: 'none' }], GLIDE)
        }
      })
    }
    const drop = () => {
      const from = row.style.transform
      row.style.transform = ''
      move(row, [{ transform: from || 'none' }, { transform: 'none' }], GLIDE)
      setDragged(undefined)
      end.abort()
    }
    // Not on the handle: it leaves the page for a moment whenever its row changes places.
    const end = new AbortController()
    window.addEventListener('pointermove', drag, end)
    window.addEventListener('pointerup', drop, end)
    window.addEventListener('pointercancel', drop, end)
  }
  return { list, dragged, handlePress }
}
