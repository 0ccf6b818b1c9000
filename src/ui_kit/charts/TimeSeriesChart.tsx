/*
 * Draws bars and lines over days and reports the day that the reader points at. `plotOf` works out
 * one scale at each render from the measured width; ticks, labels, marks, guide and tip all stand
 * on it, and its `indexAt` leads from the pointer back to a day. The chosen day belongs to the
 * parent: the handlers call `setHover`, and the picture changes when the new `hover` comes back.
 * Apart from the width, the chart itself keeps just whether a press has pinned the day.
 */
import { type KeyboardEvent, type PointerEvent, type ReactNode, useRef } from 'react'
import { clamp, pointerX } from './geometry'
import { type ChartBars, type ChartLine, plotOf } from './plot'
import { Bars, Guide, Line } from './plotMarks'
import { useElementSize } from './useElementSize'
import './charts.css'

const TIP_WIDTH = 264
const TIP_GAP = 14
const ARROW_STEPS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1 }

interface Props {
  days: readonly string[]
  lines?: readonly ChartLine[]
  bars?: readonly ChartBars[]
  /** Height in pixels. */
  h: number
  /**
   * Writes the ticks, and the length of what it returns also sets the room at the left of the
   * plot.
   */
  yFmt: (value: number) => string
  xFmt?: (day: string) => string
  /** Whether the axis takes in 0. */
  zero?: boolean
  /** The chosen day. Two charts that are given the same pair follow one pointer. */
  hover: number | null
  setHover: (index: number | null) => void
  tip?: (index: number) => ReactNode
  /** The last day is not over yet. */
  todayOpen?: boolean
  /** Without the labels of the days. */
  noX?: boolean
  /** The least room at the left, to stand in line with another chart. */
  gutter?: number
  ariaLabel: string
}

/** Bars and lines over days, read by mouse, by finger or with the arrow keys. */
export function TimeSeriesChart(props: Props) {
  const { days, lines = [], bars = [], h, yFmt, xFmt = String, setHover, tip, ariaLabel } = props
  const { zero = true, todayOpen = false, noX = false, gutter = 0 } = props
  const { ref, width } = useElementSize()
  // Set by a press of a finger or pen. Lifting a finger also makes the pointer leave, and without
  // the pin the tip would vanish with it. A second press, Escape or the loss of focus ends it.
  // Nothing drawn depends on it, so a ref will do.
  const isPinned = useRef(false)
  const plot = plotOf({ count: days.length, lines, bars, width, height: h, zero, noX, yFmt, gutter })
  // The parent may hold an index from a longer list of days; one that has no day here counts as
  // none, and neither the guide nor `tip` gets it.
  const hover = props.hover !== null && days[props.hover] !== undefined ? props.hover : null

  function clear() {
    isPinned.current = false
    setHover(null)
  }
  function handleMove(event: PointerEvent<HTMLElement>) {
    if (event.pointerType === 'mouse' && !isPinned.current) setHover(plot.indexAt(pointerX(event)))
  }
  function handlePress(event: PointerEvent<HTMLElement>) {
    if (event.pointerType === 'mouse') return
    // While a day is pinned, a press anywhere in the plot lets it go instead of choosing another.
    if (isPinned.current) return clear()
    isPinned.current = true
    setHover(plot.indexAt(pointerX(event)))
  }
  function handleKey(event: KeyboardEvent) {
    if (event.key === 'Escape') return clear()
    // Keys without a step keep what they do in the browser; the arrows lose it below, so that they
    // don't scroll the page as well.
    const step = ARROW_STEPS[event.key]
    if (!step) return
    event.preventDefault()
    const last = days.length - 1
    // With no day chosen the walk starts from the last: of 7 days, ArrowLeft leads to index 5, and
    // ArrowRight stays at 6.
    setHover(clamp((hover ?? last) + step, 0, last))
  }
  function labelAnchor(index: number) {
    // Bars and a single day stand in the middle of a slot. Without bars the first and last day lie
    // on the plot's edges, so their labels run inwards.
    if (bars.length > 0 || days.length === 1) return 'middle'
    if (index === 0) return 'start'
    return index === days.length - 1 ? 'end' : 'middle'
  }

  return (
    <div className="kx-chart">
      <div
        ref={ref}
        className="kx-chart-plot"
        style={{ height: h }}
        role="img"
        aria-label={ariaLabel}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys walk through its days
        tabIndex={0}
        onPointerMove={handleMove}
        onPointerDown={handlePress}
        onPointerLeave={() => isPinned.current || setHover(null)}
        onKeyDown={handleKey}
        onBlur={clear}
      >
        {width > 0 && (
          <svg width={width} height={h} aria-hidden="true">
            {plot.ticks.map((tick) => (
              <g key={tick} transform={`translate(0 ${plot.yOf(tick)})`}>
                <line className="kx-chart-grid" x1={plot.left} x2={plot.right} strokeWidth={tick === 0 ? 1 : 0.5} />
                <text x={plot.left - 8} dy="0.32em" textAnchor="end">
                  {yFmt(tick)}
                </text>
              </g>
            ))}
            {days.map(
              (day, index) =>
                !noX &&
                index % plot.labelEvery === 0 && (
                  <text key={day} x={plot.xOf(index)} y={h - 6} textAnchor={labelAnchor(index)}>
                    {xFmt(day)}
                  </text>
                ),
            )}
            {bars.map((series, position) => (
              <Bars
                key={series.key}
                plot={plot}
                series={series}
                position={position}
                count={bars.length}
                hover={hover}
              />
            ))}
            {lines.map((line) => (
              <Line key={line.key} plot={plot} line={line} todayOpen={todayOpen} />
            ))}
            {hover !== null && <Guide plot={plot} lines={lines} index={hover} />}
          </svg>
        )}
      </div>
      {tip && (
        <div aria-live="polite">
          {hover !== null && (
            <div className="kx-chart-tip" style={tipPlace(plot.xOf(hover), width)}>
              {tip(hover)}
            </div>
          )}
        </div>
      )}
    </div>
  )
}

/** Right of the day where there is room, else left of it; never outside the chart. */
function tipPlace(x: number, chartWidth: number) {
  const width = Math.min(TIP_WIDTH, chartWidth)
  // In a chart 600 wide, a day at 100 has its tip from 114 on. At 400 the right side would need
  // 400 + 14 + 264 = 678, so the tip starts at 400 - 14 - 264 = 122. Where neither side has room,
  // the clamp below lets it cover the day.
  const left = x + TIP_GAP + width > chartWidth ? x - TIP_GAP - width : x + TIP_GAP
  return { top: 0, left: clamp(left, 0, chartWidth - width), width }
}
