import { axisTicks, type ChartValues, clamp } from './geometry'

export interface ChartBars {
  key: string
  color: string
  values: ChartValues
}
export interface ChartLine extends ChartBars {
  width?: number
  dashed?: boolean
  /** Its last segment is dashed while the last day is not over. */
  dashedTail?: boolean
}

interface PlotOptions {
  count: number
  lines: readonly ChartLine[]
  bars: readonly ChartBars[]
  width: number
  height: number
  zero: boolean
  noX: boolean
  yFmt: (value: number) => string
  /** The least room for the labels of the axis. */
  gutter: number
}

const TOP = 8
const RIGHT = 6

/** Room at the left of a plot for these labels of its axis. */
export const gutterFor = (labels: readonly string[]) => Math.max(26, ...labels.map(({ length }) => length * 5.6 + 10))

/** Where everything of a time series stands, in pixels. */
export function plotOf({ count, lines, bars, width, height, zero, noX, yFmt, gutter }: PlotOptions) {
  const ticks = axisTicks(
    [...lines, ...bars].flatMap(({ values }) => values),
    zero,
  )
  const [least = 0, most = 1] = [ticks[0], ticks.at(-1)]
  const left = Math.max(gutter, gutterFor(ticks.map(yFmt)))
  const plotWidth = Math.max(10, width - left - RIGHT)
  const bottom = height - (noX ? 6 : 24)
  const hasSlots = bars.length > 0
  const slot = plotWidth / Math.max(1, count)

  const yOf = (value: number) => TOP + (1 - (value - least) / (most - least)) * (bottom - TOP)
  function xOf(index: number) {
    if (hasSlots || count === 1) return left + (index + 0.5) * slot
    return left + (index / (count - 1)) * plotWidth
  }
  function indexAt(x: number) {
    const share = (x - left) / plotWidth
    return clamp(hasSlots ? Math.floor(share * count) : Math.round(share * (count - 1)), 0, count - 1)
  }
  const labelEvery = Math.max(1, Math.ceil(count / Math.max(1, Math.floor(plotWidth / 80))))
  const baseline = yOf(Math.max(0, least))
  return { ticks, left, right: left + plotWidth, top: TOP, bottom, baseline, slot, labelEvery, xOf, yOf, indexAt }
}
export type Plot = ReturnType<typeof plotOf>
