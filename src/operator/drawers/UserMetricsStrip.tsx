/*
 * Shows one account's business, activity and AI figures for a chosen number of days, with small
 * daily charts below. The strip owns the period: PeriodLine changes it, useUserMetrics reads the
 * report for it, and Figures draws the report once there is data. Loading and failure are shown by
 * PeriodLine, so Figures needs no empty state of its own.
 */
import { useState } from 'react'
import type { UserMetricsReport } from '../adminUser'
import { Button } from '../consoleParts'
import { fmtCount, fmtMinutes, fmtUah, fmtUsd } from '../format'
import { aiCostTone } from '../labels'
import { MetricTile } from '../MetricTile'
import { useUserMetrics } from './drawerData'
import { DailyBars, marginOf, PeriodLine, positiveUah } from './metricsParts'

function Figures({ business, activity, ai_usage, daily }: UserMetricsReport) {
  // Undefined unless both profit and revenue are above zero, and the tile then shows its caption
  // without a percentage. A profit of 250 on a revenue of 1000 gives 25, shown as "25% маржа".
  const margin = marginOf(business)
  return (
    <div className="adm-strip">
      <div className="adm-metrics">
        <MetricTile label="Виручка" value={fmtUah(business.revenue_uah)} />
        <MetricTile
          label="Прибуток"
          value={positiveUah(business.profit_uah)}
          ink={business.profit_uah > 0 ? 'positive' : 'neutral'}
          sub={margin ? `${margin.toFixed(0)}% маржа` : 'без собівартості'}
        />
        <MetricTile label="Замовлень" value={fmtCount(business.orders_count)} />
        <MetricTile label="SKU" value={fmtCount(business.products_count)} />
        <MetricTile label="Склад · ціна" value={positiveUah(business.stock_value_retail_uah)} />
        <MetricTile label="Комісія" value={fmtUah(business.commission_uah)} />
        <MetricTile
          label="Сесій"
          value={activity.sessions_count}
          sub={`${fmtMinutes(activity.total_time_minutes)} на сайті`}
        />
        <MetricTile
          label="AI"
          value={fmtUsd(ai_usage.total_cost_usd)}
          ink={aiCostTone(ai_usage.total_cost_usd)}
          sub={`${ai_usage.total_count} викликів`}
        />
      </div>
      {daily.length > 0 && <DailyBars daily={daily} isSmall />}
    </div>
  )
}

/** An account's figures under its row of the table. */
export default function UserMetricsStrip({ userId, onOpenFull }: { userId: number; onOpenFull: () => void }) {
  // Must be one of the values in PERIODS, or no button of PeriodLine matches it.
  const [days, setDays] = useState(30)
  // The same number goes to the read and to PeriodLine, so the marked button and the requested
  // period agree.
  const read = useUserMetrics(userId, days)
  return (
    <section aria-label="Бізнес-метрики">
      <div className="adm-row adm-wrap adm-apart">
        <PeriodLine read={read} days={days} onChange={setDays} />
        <Button className="adm-plain" onClick={onOpenFull}>
          Детально →
        </Button>
      </div>
      {read.data && <Figures {...read.data} />}
    </section>
  )
}
