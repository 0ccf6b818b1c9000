/*
 * Draws a line in an SVG as wide as its measured element and shows a tip for the point that is
 * pointed at. The width and the range of the known values feed `xOf` and `yOf`, which place path,
 * dot and tip alike; `indexAt` turns a pointer's position back into an index. A mouse chooses by
 * moving and lets go by leaving; other pointers switch the tip on and off by pressing.
 */
import { type PointerEvent, type ReactNode, useState } from 'react'
import { type ChartValues, clamp, isValue, pointerX, svgLinePath } from './geometry'
import { useElementSize } from './useElementSize'
import './charts.css'

const TIP_WIDTH = 220
const SIDE = 5

interface Props {
  values: ChartValues
  /** Height in pixels. */
  h: number
  /** With it the points can be pointed at. */
  tip?: (index: number) => ReactNode
  ariaLabel: string
}

/** A small smooth line without axes, on a scale from 0. It needs three values. */
export function Sparkline({ values, h, tip, ariaLabel }: Props) {
  const { ref, width } = useElementSize()
  const [chosen, choose] = useState<number | null>(null)
  const known = values.filter(isValue)
  const bottom = Math.min(0, ...known)
  // Values 2, 4, 6 give a bottom of 0 and a span of 6; -3, 1, 2 give -3 and 5. Where all are 0 the
  // span is 1, so that `yOf` does not divide by 0.
  const span = Math.max(bottom, ...known) - bottom || 1
  const room = Math.max(1, width - 2 * SIDE)
  const last = values.length - 1
  const xOf = (index: number) => SIDE + (index / last) * room
  const yOf = (value: number) => 3 + (1 - (value - bottom) / span) * (h - 6)
  const indexAt = (event: PointerEvent<HTMLElement>) =>
    clamp(Math.round(((pointerX(event) - SIDE) / room) * last), 0, last)

  // Three known values also mean that `last` is at least 2, so `xOf` divides by no zero in what is
  // drawn.
  const isDrawn = width > 0 && known.length >= 3
  // The chosen index outlives a change of the values; one beyond the new end counts as none.
  const hover = tip && isDrawn && chosen !== null && chosen <= last ? chosen : null
  const isOnPoint = hover !== null && isValue(values[hover])
  // Over a gap the tip still shows, but the dot stays on the last known value.
  const dot = isOnPoint ? hover : values.findLastIndex(isValue)
  return (
    <div
      ref={ref}
      className="kx-chart kx-chart-plot"
      style={{ height: h }}
      role="img"
      aria-label={ariaLabel}
      onPointerMove={(event) => tip && event.pointerType === 'mouse' && choose(indexAt(event))}
      onPointerLeave={(event) => event.pointerType === 'mouse' && choose(null)}
      onPointerDown={(event) => tip && event.pointerType !== 'mouse' && choose(hover === null ? indexAt(event) : null)}
    >
      {isDrawn && (
        <svg width={width} height={h} aria-hidden="true">
          {isOnPoint && <line className="kx-chart-grid" x1={xOf(dot)} x2={xOf(dot)} y2={h} />}
          <path
            className="kx-chart-line"
            d={svgLinePath(values, xOf, yOf)}
            stroke="var(--viz-series-1)"
            strokeWidth={1.5}
          />
          <circle cx={xOf(dot)} cy={yOf(values[dot] ?? 0)} r={2.5} fill="var(--viz-series-1)" />
        </svg>
      )}
      {hover !== null && (
        <div
          className="kx-chart-tip"
          style={{ bottom: h + 6, left: clamp(xOf(hover) - TIP_WIDTH / 2, 0, width - TIP_WIDTH), width: TIP_WIDTH }}
        >
          {tip?.(hover)}
        </div>
      )}
    </div>
  )
}
