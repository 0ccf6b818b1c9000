/*
 * Turns series into SVG marks: bars, lines and the mark of the chosen day. They hold no state and
 * take their places from the `xOf` and `yOf` of the plot they are given, so marks that share a
 * plot line up. A missing value gets no bar and no dot, and breaks a line.
 */
import { barPath, isValue, svgLinePath } from './geometry'
import type { ChartBars, ChartLine, Plot } from './plot'

const BAR_GAP = 2
const WIDEST_BAR = 14

/** One series of bars; `position` of `count` series that stand side by side. */
export function Bars(props: { plot: Plot; series: ChartBars; position: number; count: number; hover: number | null }) {
  const { plot, series, position, count, hover } = props
  const gaps = BAR_GAP * (count - 1)
  // Two series in a slot of 40 share min(20, 30) = 20 pixels, which makes each bar (20 - 2) / 2 =
  // 9 wide; in a slot of 100 the group is 30 and a bar 14.
  const group = Math.min(plot.slot * 0.5, WIDEST_BAR * count + gaps)
  // In a crowded plot a bar keeps 1 pixel, even if the bars then outgrow their group.
  const width = Math.max(1, (group - gaps) / count)
  return series.values.map((value, index) => {
    if (!isValue(value)) return null
    const left = plot.xOf(index) - group / 2 + position * (width + BAR_GAP)
    return (
      <path
        key={left}
        d={barPath(left, width, plot.baseline, plot.yOf(value))}
        fill={value < 0 ? 'var(--viz-neg)' : series.color}
        opacity={hover === null || hover === index ? 1 : 0.55}
      />
    )
  })
}

export function Line({ plot, line, todayOpen }: { plot: Plot; line: ChartLine; todayOpen: boolean }) {
  const { values, color, width = 1.5, dashed, dashedTail } = line
  const lastTwo = values.slice(-2)
  // The tail needs both of its ends. The solid path then stops one value earlier, or it would show
  // through the dashes: of 5 values it joins 0 to 3, and the tail 3 to 4.
  const hasTail = todayOpen && dashedTail && lastTwo.length === 2 && lastTwo.every(isValue)
  // Leads from a place in `lastTwo` back to the place in the whole series.
  const tailX = (index: number) => plot.xOf(values.length - 2 + index)
  return (
    <g className="kx-chart-line" stroke={color} strokeWidth={width}>
      <path
        d={svgLinePath(values, plot.xOf, plot.yOf, values.length - (hasTail ? 1 : 0), true)}
        strokeDasharray={dashed ? '4 4' : undefined}
      />
      {hasTail && <path d={svgLinePath(lastTwo, tailX, plot.yOf, 2, true)} strokeDasharray="3 3" />}
    </g>
  )
}

/** The mark of the chosen day: a line across the plot, and a dot on every series that is a line. */
export function Guide({ plot, lines, index }: { plot: Plot; lines: readonly ChartLine[]; index: number }) {
  const x = plot.xOf(index)
  return (
    <g>
      <line className="kx-chart-guide" x1={x} x2={x} y1={plot.top} y2={plot.bottom} />
      {lines.map(({ key, color, values }) => {
        const value = values[index]
        return (
          isValue(value) && <circle key={key} className="kx-chart-dot" cx={x} cy={plot.yOf(value)} r={3} fill={color} />
        )
      })}
    </g>
  )
}
