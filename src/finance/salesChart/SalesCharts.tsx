/*
 * Draws the main chart from a prepared drawing and, on request, a second one of the profit alone
 * beneath it. Both get the same days, hovered index and gutter, so pointing at either marks the
 * same day in both. The tooltip belongs to the main chart and looks its point up by that index.
 */
import { useState } from 'react'
import { formatDayMonShort, formatMonthYearShort } from '@/core/dayTexts'
import { kyivToday } from '@/core/time'
import { axisTicks } from '@/ui_kit/charts/geometry'
import { gutterFor } from '@/ui_kit/charts/plot'
import { TimeSeriesChart } from '@/ui_kit/charts/TimeSeriesChart'
import { useElementSize } from '@/ui_kit/charts/useElementSize'
import { type Drawing, profitLine } from './chartTabs'
import { DayTooltip } from './DayTooltip'
import type { PointUnit, SalesPoint } from './series'

interface Props {
  title: string
  points: readonly SalesPoint[]
  unit: PointUnit
  drawing: Drawing
  /** The profit once more, on a scale of its own. */
  hasProfitChart: boolean
  isRevenueHidden: boolean
  isMobile: boolean
}

/** The chosen day lives here: pointing at a chart draws nothing else anew. */
export function SalesCharts({ title, points, unit, drawing, hasProfitChart, isRevenueHidden, isMobile }: Props) {
  // An index into `points`, null while nothing is pointed at; it means nothing once the points are
  // others.
  const [hover, setHover] = useState<number | null>(null)
  // The main chart is as high as its measured room, while the profit chart has a fixed height.
  const { ref, height } = useElementSize()
  const days = points.map(({ day }) => day)
  const profit = profitLine(points)
  // The values of both scales: the profit's own, and everything the main chart draws.
  const axes = [profit.values, [...drawing.bars, ...drawing.lines].flatMap(({ values }) => values)]
  // The gutter is fitted to the tick labels of both scales together; fitted apart, a longer label
  // in one chart would shift its days against the other's. Today counts as open only among single
  // days, when it is the last of them.
  const shared = {
    days,
    hover,
    setHover,
    todayOpen: unit === 'day' && days.at(-1) === kyivToday(),
    gutter: hasProfitChart ? gutterFor(axes.flatMap((values) => axisTicks(values, true).map(drawing.yFmt))) : 0,
  }
  return (
    <>
      <div ref={ref} className="ov-chart-room">
        <TimeSeriesChart
          {...shared}
          bars={drawing.bars}
          lines={drawing.lines}
          zero={drawing.zero}
          h={height}
          yFmt={drawing.yFmt}
          xFmt={unit === 'month' ? formatMonthYearShort : formatDayMonShort}
          tip={(index) => <DayTooltip point={points[index]} isDay={unit === 'day'} isRevenueHidden={isRevenueHidden} />}
          ariaLabel={`${title}. Стрілки вліво і вправо — по днях`}
        />
      </div>
      {hasProfitChart && (
        <div>
          <h4 className="ov-label">Прибуток по днях</h4>
          <TimeSeriesChart
            {...shared}
            // Bars without values: its days then stand exactly under those of the chart above.
            bars={[{ key: 'slots', color: 'none', values: [] }]}
            lines={[profit]}
            h={isMobile ? 72 : 80}
            yFmt={drawing.yFmt}
            noX
            ariaLabel="Прибуток по днях"
          />
        </div>
      )}
    </>
  )
}
