/*
 * Draws three parts of a product's sales view from one timeline record: headline figures, a bar
 * chart of pieces per day and the latest orders. Each part takes the whole record and picks its
 * own fields, so they can be placed independently, and only the chart holds state, the hovered
 * day. The chart and the order list render nothing when their arrays are empty, while the figures
 * are drawn regardless.
 */
import { useState } from 'react'
import { formatDayMonth } from '@/core/dayTexts'
import { decimalComma, formatUah } from '@/core/format'
import { isoToDmy } from '@/core/time'
import { ChartTooltipRows } from '@/ui_kit/charts/ChartTooltipRows'
import { TimeSeriesChart } from '@/ui_kit/charts/TimeSeriesChart'
import { KpiCard } from '@/ui_kit/KpiCard'
import { Panel } from '@/ui_kit/Panel'
import { Pill } from '@/ui_kit/Pill'
import { Tiles } from '@/ui_kit/Screen'
import { whole } from '../figures'
import type { ProductTimelineRecord } from '../sales'

/**
 * Only null becomes a dash; a sum of 0 is a known figure and is formatted like the rest.
 */
const hryvnias = (sum: number | null) => (sum === null ? '—' : formatUah(sum, { unit: 'грн' }))

/**
 * With sku_aggregate present, the small lines under pieces and revenue show totals for the whole
 * article; without it they show the daily velocity and the order count. Profit asks for more: the
 * article's profit must be a number, so 0 still counts, or else the cost line takes its place. The
 * listing's own profit is coloured by sign: 50 is positive, -50 negative, and 0 or null gets no
 * accent.
 */
export function SalesKpis({ product, kpi, sku_aggregate: article }: ProductTimelineRecord) {
  // A cost of 0 reads as not set, just like a missing one.
  const costLine = product.cost_price ? `cost ${whole(product.cost_price)}` : 'cost не заданий'
  return (
    <Tiles>
      <KpiCard
        size="sm"
        label="Продано по листингу"
        value={`${kpi.total_qty_sold} шт`}
        sub={
          article
            ? `По артикулу (×${article.listings_count}): ${article.total_qty_sold} шт`
            : `${decimalComma(kpi.velocity_per_day)}/день`
        }
      />
      <KpiCard
        size="sm"
        label="Виручка по листингу"
        value={hryvnias(kpi.total_revenue)}
        sub={article ? `По артикулу: ${hryvnias(article.total_revenue)}` : `${kpi.total_orders} замовлень`}
      />
      <KpiCard
        size="sm"
        label="Прибуток"
        value={hryvnias(kpi.profit)}
        sub={typeof article?.profit === 'number' ? `По артикулу: ${hryvnias(article.profit)}` : costLine}
        accent={kpi.profit ? `var(--${kpi.profit > 0 ? 'positive' : 'negative'})` : undefined}
      />
      <KpiCard
        size="sm"
        label="Скасовано"
        value={kpi.total_canceled}
        sub="замовлень"
        accent={kpi.total_canceled > 0 ? 'var(--negative)' : undefined}
      />
    </Tiles>
  )
}

export function DailySales({ product, sales_chart }: ProductTimelineRecord) {
  const [hover, setHover] = useState<number | null>(null)
  if (sales_chart.length === 0) return null
  const color = product.marketplace === 'rozetka' ? 'var(--rozetka)' : 'var(--viz-series-1)'
  // `days` and `values` must stay parallel: the tooltip uses one index to look up both the date
  // and the count.
  const days = sales_chart.map(({ date }) => date)
  const values = sales_chart.map(({ qty }) => qty)
  // The axis labels whole pieces only: a tick at 2 reads "2", while one at 2.5 stays blank.
  return (
    <Panel title="Продажі по днях">
      <TimeSeriesChart
        ariaLabel="Продажі по днях"
        h={220}
        zero
        days={days}
        bars={[{ key: 'qty', color, values }]}
        yFmt={(pieces) => (Number.isInteger(pieces) ? String(pieces) : '')}
        hover={hover}
        setHover={setHover}
        tip={(day) => (
          <ChartTooltipRows
            title={formatDayMonth(days[day] ?? '')}
            rows={[{ v: String(values[day]), label: 'Продано шт', color }]}
          />
        )}
      />
    </Panel>
  )
}

/**
 * For an empty list the expression gives false, which React renders as nothing. The key joins
 * order id and date, so one order id may occur under two dates.
 */
export const LastOrders = ({ sale_orders }: ProductTimelineRecord) =>
  sale_orders.length > 0 && (
    <Panel
      title={
        <>
          Останні замовлення <Pill>{sale_orders.length}</Pill>
        </>
      }
    >
      <ul className="prd-rows prd-orders">
        {sale_orders.map(({ order_id, date, client, qty, total }) => (
          <li key={`${order_id} ${date}`} className="prd-row">
            <span>#{order_id}</span>
            <small className="prd-wide-only">{isoToDmy(date)}</small>
            <span className="prd-wide-only">{client || '—'}</span>
            <span className="prd-main" />
            <small className="prd-wide-only">{qty} шт</small>
            <b className="prd-side">{hryvnias(total)}</b>
          </li>
        ))}
      </ul>
    </Panel>
  )
