/*
 * Draws choices that wrap onto several rows and lays a moving lens over them. The buttons have no
 * click handler of their own: the lens made by `createLens` gets `onSelect` through `calls`.
 * `gridShape` tells that lens how to move and stretch, with `measureGrid` supplying the cells and
 * `nearestCell` turning a point into one of them. The refs carry the newest props to a lens that
 * outlives many renders.
 */
import { useLayoutEffect, useRef } from 'react'
import { LensLayers } from './GlassTabBar'
import { createLens, drawnScale, type Lens, type LensCell, type LensLayout, type LensShape, speedShare } from './lens'

interface Props {
  items: { key: string; label: string }[]
  activeIndex?: number
  onSelect: (index: number) => void
  className?: string
  ariaLabel?: string
}

/** Choices that wrap onto several rows, with a lens that moves both ways. */
export function GlassGridSegment({ items, activeIndex = -1, onSelect, className = '', ariaLabel }: Props) {
  const bar = useRef<HTMLDivElement>(null)
  const row = useRef<HTMLDivElement>(null)
  const lens = useRef<Lens>(null)
  const calls = useRef({ onSelect })
  const active = useRef(activeIndex)

  // Runs after each render and must stay above the effect that builds the lens: when labels and
  // choice change together, the new lens then starts from the new index.
  useLayoutEffect(() => {
    calls.current = { onSelect }
    active.current = activeIndex
    lens.current?.setActive(activeIndex)
  })

  // biome-ignore lint/correctness/useExhaustiveDependencies: other labels wrap in other places
  useLayoutEffect(() => {
    if (!bar.current || !row.current) return
    const shape = gridShape(bar.current, row.current)
    // Built again only when the joined labels change, so a fresh `items` array with the same
    // labels keeps the lens and its movement.
    const made = createLens(bar.current, row.current, [row.current], shape, () => calls.current, active.current)
    lens.current = made
    return made.remove
  }, [items.map((item) => item.label).join('\n')])

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset draws its own frame
    <div ref={bar} role="group" aria-label={ariaLabel} className={`gtb gtb-segment gtb-bare gtb-grid ${className}`}>
      <div ref={row} className="gtb-items">
        {items.map((item, index) => (
          <button
            key={item.key}
            type="button"
            className="gtb-item"
            aria-label={item.label}
            aria-current={index === activeIndex ? 'true' : undefined}
          >
            <span className="gtb-label">{item.label}</span>
          </button>
        ))}
      </div>
      <LensLayers>
        {items.map((item) => (
          <span key={item.key} className="gtb-item">
            <span className="gtb-label" data-label={item.label} />
          </span>
        ))}
      </LensLayers>
    </div>
  )
}

function gridShape(bar: HTMLElement, row: HTMLElement): LensShape {
  const cellAt = ({ cells }: LensLayout, x: number, y: number) => nearestCell(cells, x, y)
  return {
    stiffness: 420,
    damping: 30,
    wider: 2,
    lower: 4,
    magnify: 1.1,
    sizeRate: 18,
    isPulled: true,
    stretch(vx, vy) {
      const [across, along] = [speedShare(vx), speedShare(vy)]
      // Speed sideways raises the first factor and lowers the second; speed downwards raises only
      // the second. Shares of 0.5 across and 0 along give 1.14 and 0.94.
      return [1 + 0.28 * across, 1 + 0.28 * along - 0.12 * across]
    },
    isGrabbed: () => true,
    measure: () => measureGrid(bar, row),
    cellAt,
    // With no cells, `nearestCell` still answers 0, so the size falls back to nothing.
    sizeAt: (layout, x, y) => layout.cells[cellAt(layout, x, y)] ?? { w: 0, h: 0 },
    hold: ({ copy }, x, y) => [Math.max(0, Math.min(copy.w, x)), Math.max(0, Math.min(copy.h, y))],
  }
}

/** Distance down counts four times, so that a gap between two rows belongs to the nearer row. */
function nearestCell(cells: LensCell[], x: number, y: number) {
  let nearest = 0
  let least = Number.POSITIVE_INFINITY
  for (const [index, cell] of cells.entries()) {
    // Counted from the cell's edge, and 0 within its width. For a cell centred at 50 and 40 wide,
    // x = 62 gives 0 and x = 80 gives 10.
    const dx = Math.max(0, Math.abs(x - cell.x) - cell.w / 2)
    const dy = Math.max(0, Math.abs(y - cell.y) - cell.h / 2)
    // A cell 10 away sideways (100) beats one 6 away downwards (144). The small last term settles
    // ties, such as a point midway between two rows, for the centre that is nearer sideways.
    const distance = dx * dx + 4 * dy * dy + 0.001 * Math.abs(x - cell.x)
    if (distance < least) {
      least = distance
      nearest = index
    }
  }
  return nearest
}

function measureGrid(bar: HTMLElement, row: HTMLElement): LensLayout | null {
  // Rectangles are measured as drawn, with transforms, while `offsetLeft` and the computed width
  // are not. Dividing by `scale` brings them to the same units.
  const scale = drawnScale(bar)
  const area = row.getBoundingClientRect()
  // A row that isn't laid out, as under `display: none`, has no width and nothing to measure.
  if (!area.width) return null
  return {
    cells: [...row.children].map((item) => {
      const box = item.getBoundingClientRect()
      return {
        x: (box.left + box.width / 2 - area.left) / scale,
        y: (box.top + box.height / 2 - area.top) / scale,
        w: box.width / scale,
        h: box.height / scale,
      }
    }),
    // In all its fractions, and a hair wider, or the last copy would wrap out of the lens: `scale` is not that exact.
    copy: { w: Number.parseFloat(getComputedStyle(row).width) + 0.05, h: area.height / scale, padX: 0, padY: 0 },
    row: { x: row.offsetLeft, y: row.offsetTop },
  }
}
