/*
 * Decides what the sales card shows: a skeleton while there is no series, an offer of another
 * period when nothing was sold, or else the chart with its summary, switches and table. The tab,
 * the comparison and the point unit are settled here and turned by drawingOf into one drawing that
 * SalesCharts renders. The summary and the table get the plain days, while the chart may get weeks
 * or months.
 */
import { useState } from 'react'
import type { Feed } from '@/core/api/useFeed'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import { Button } from '@/ui_kit/Button'
import { ChartLegend } from '@/ui_kit/charts/ChartLegend'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import type { HiddenFigures } from '../kpi'
import { Awaited, OverviewCard, Skeleton } from '../overview/OverviewCard'
import { useKeptSwitch } from '../overview/useKeptSwitch'
import { ChartSummary } from './ChartSummary'
import { type ChartTab, chartTabs, drawingOf } from './chartTabs'
import { DaysTable } from './DaysTable'
import { SalesCharts } from './SalesCharts'
import { bucketDays, isMarginThin, type OverviewSeries, unitFor } from './series'
import './salesChart.css'

interface Props {
  daily: Feed<unknown>
  series: OverviewSeries | undefined
  hid: HiddenFigures
  isMobile: boolean
}

function titleOf(isRevenueHidden: boolean, hasProfit: boolean) {
  if (isRevenueHidden) return 'Замовлення по днях'
  return hasProfit ? 'Виручка і прибуток по днях' : 'Виручка по днях'
}

/**
 * Leads the user to the period picker elsewhere on the page, found by its id; does nothing when it
 * is absent. Focus goes to the first button inside, or to the picker itself if it has none.
 */
function offerOtherPeriod() {
  const picker = document.getElementById('ov-period')
  picker?.scrollIntoView({ behavior: 'smooth', block: 'center' })
  const target = picker?.querySelector('button') ?? picker
  // A plain focus would jump to the element at once and spoil the smooth scroll.
  target?.focus({ preventScroll: true })
}

export function MoneyChartCard({ daily, series, hid, isMobile }: Props) {
  const M = useMoneyFormat()
  const [chosenTab, chooseTab] = useState<ChartTab>('money')
  const [isTableShown, showTable] = useState(false)
  const [wantsComparison, toggleComparison] = useKeptSwitch('ov_chart_prev')
  // Needed before the series arrives, so a missing one counts as having no profit.
  const title = titleOf(hid.revenue, series?.hasProfit ?? false)

  if (!series)
    return (
      <OverviewCard title={title}>
        <Awaited feed={daily}>
          <div className="ov-facts">
            <Skeleton h={28} w={100} />
            <Skeleton h={28} w={100} />
            <Skeleton h={28} w={100} />
          </div>
          <Skeleton h={isMobile ? 232 : 264} />
        </Awaited>
      </OverviewCard>
    )

  const { points: days, hasProfit } = series
  // Days may be present and all be zero, so their count alone would not tell an empty period.
  if (!days.some(({ revenue, orders }) => revenue > 0 || orders > 0))
    return (
      <OverviewCard title={title} stale={daily.isStale}>
        <div className="ov-empty">
          За цей період продажів немає
          <Button onClick={offerOtherPeriod}>Інший період</Button>
        </div>
      </OverviewCard>
    )

  const tabs = chartTabs(hid.revenue, hasProfit, isMobile)
  // The chosen tab may not be on offer, as 'money' is not while revenue is hidden; the first one
  // then stands in. The choice itself is kept and applies again once its tab returns.
  const [tab = 'orders'] = tabs.find(([key]) => key === chosenTab) ?? tabs[0] ?? []
  // Up to 93 days are drawn singly, 94 to 400 as weeks, more as months.
  const unit = unitFor(days.length)
  const isByDay = unit === 'day'
  const points = isByDay ? days : bucketDays(days, unit)
  // Buckets carry no figures of the month before, and the margin tab draws no such line, so
  // neither offers the switch.
  const canCompare = isByDay && series.hasComparison && tab !== 'margin'
  const drawing = drawingOf(tab, { points, isByDay, hasProfit, isCompared: canCompare && wantsComparison, M })
  const compareText = isMobile ? 'Порівняти з минулим' : 'Порівняти з минулим місяцем'

  // The key on SalesCharts mounts it anew for each tab, which clears the day pointed at. The extra
  // profit chart needs single days, the money tab and a median margin below 12%.
  return (
    <OverviewCard
      title={title}
      stale={daily.isStale}
      right={
        tabs.length > 1 && <GlassSeg size="sm" ariaLabel="Показник" options={tabs} value={tab} onChange={chooseTab} />
      }
    >
      <div className="ov-chart-top">
        <ChartSummary days={days} isRevenueHidden={hid.revenue} />
        <div className="ov-chart-keys">
          {drawing.legend.length > 1 && <ChartLegend items={drawing.legend} />}
          {canCompare && (
            <button type="button" className="ov-link" aria-pressed={wantsComparison} onClick={toggleComparison}>
              {wantsComparison ? 'Сховати минулий місяць' : compareText}
            </button>
          )}
        </div>
      </div>
      <SalesCharts
        key={tab}
        title={title}
        points={points}
        unit={unit}
        drawing={drawing}
        hasProfitChart={tab === 'money' && isByDay && isMarginThin(days)}
        isRevenueHidden={hid.revenue}
        isMobile={isMobile}
      />
      <button type="button" className="ov-link" aria-expanded={isTableShown} onClick={() => showTable(!isTableShown)}>
        {isTableShown ? 'Сховати таблицю' : 'Показати таблицею'}
      </button>
      {isTableShown && <DaysTable series={series} isRevenueHidden={hid.revenue} />}
    </OverviewCard>
  )
}
