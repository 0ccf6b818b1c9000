/*
 * Draws the daily sales as an SVG bar chart that the chips can regroup. The chosen grouping is the
 * only state: aggregateDaily makes the points from it on each render, and the scale and the bar
 * width follow from those points. Bars run from left to right in the order of the points, so the
 * oldest has to come first.
 */
import { useState } from 'react'
import { shortDay } from '@/core/time'
import type { DailySalesRow } from '@/finance/kpi'
import { Chip } from '../controls'
import { mobileCompactMoney } from '../format'
import { SALES_BUCKETS, type SalesBucket } from '../vocab'
import { aggregateDaily } from './sales'

/**
 * In viewBox units, where y grows downwards: base is the foot of the bars, and the grid line at
 * half of the height of 106 lies at 112 − 53 = 59.
 */
const PLOT = { left: 42, right: 331, top: 6, base: 112 }
const PLOT_HEIGHT = PLOT.base - PLOT.top
const GRID = [0, 0.25, 0.5, 0.75, 1]
const DATES_Y = 127

export function TurnoverChart({ daily }: { daily: DailySalesRow[] }) {
  const [grouping, setGrouping] = useState<SalesBucket>('day')
  const points = aggregateDaily(daily, grouping)
  // At least 1, so that a stretch without sales does not divide by 0; the grid then reads 0 on its
  // lines instead of fractions of 1.
  const most = Math.max(1, ...points.map(({ revenue }) => revenue))
  // With 90 points the 289 units give about 3.2 each; less the gap of 2 that is 1.2, which the
  // minimum width below lifts to 1.5.
  const slot = (PLOT.right - PLOT.left) / points.length
  return (
    <section className="ph-card ph-chart">
      <div className="ph-toolbar">
        <span className="ph-label ph-grow">Обіг</span>
        {SALES_BUCKETS.map(([key, label]) => (
          <Chip key={key} isOn={key === grouping} onPress={() => setGrouping(key)}>
            {label}
          </Chip>
        ))}
      </div>
      <svg viewBox="0 0 335 130" role="img" aria-label="Обіг за 90 днів">
        {GRID.map((share) => (
          <g key={share} transform={`translate(0 ${PLOT.base - share * PLOT_HEIGHT})`}>
            <line x1={PLOT.left} x2={PLOT.right} />
            <text x={PLOT.left - 6} y={3.5} textAnchor="end">
              {mobileCompactMoney(most > 1 ? share * most : 0)}
            </text>
          </g>
        ))}
        {points.map(({ date, revenue }, index) => {
          const height = Math.max(2, (revenue / most) * PLOT_HEIGHT)
          const x = PLOT.left + index * slot + 1
          const width = Math.max(1.5, slot - 2)
          // Undefined leaves the attribute out, while React would write false as the text "false",
          // and a selector on the bare attribute would still match.
          const isEmpty = revenue <= 0 || undefined
          return (
            <rect key={date} x={x} y={PLOT.base - height} width={width} height={height} rx={1.5} data-empty={isEmpty} />
          )
        })}
        <text x={PLOT.left} y={DATES_Y}>
          {shortDay(points[0]?.date)}
        </text>
        <text x={PLOT.right} y={DATES_Y} textAnchor="end">
          {grouping === 'day' ? 'сьогодні' : 'зараз'}
        </text>
      </svg>
    </section>
  )
}
