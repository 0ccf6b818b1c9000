/*
 * Holds the parts that views of an account's metrics share: the period buttons with the state of
 * their read, two money helpers, and a pair of daily charts. The period belongs to the caller,
 * which passes it down with the read. The charts keep only the hovered position, and share it.
 */
import { useState } from 'react'
import { ChartTooltipRows } from '@/ui_kit/charts/ChartTooltipRows'
import { TimeSeriesChart } from '@/ui_kit/charts/TimeSeriesChart'
import type { UserMetricsReport } from '../adminUser'
import type { AdminRead } from '../consoleData'
import { PillToggles } from '../consoleParts'
import { fmtUah, fmtUsd } from '../format'
import './drawers.css'

/**
 * Pairs of days and label. The last is no special case, just a span of 3650 days sent like the
 * others.
 */
const PERIODS = [
  [7, '7д'],
  [30, '30д'],
  [90, '90д'],
  [365, '365д'],
  [3650, 'Весь час'],
] as const

/**
 * Zero and negative sums become a dash, so use fmtUah where a loss has to be seen.
 */
export const positiveUah = (sum: number) => (sum > 0 ? fmtUah(sum) : '—')
/**
 * In percent, not as a fraction: 300 of 1200 gives 25. The check on revenue also keeps the
 * division away from zero.
 */
export const marginOf = ({ profit_uah, revenue_uah }: UserMetricsReport['business']) =>
  profit_uah > 0 && revenue_uah > 0 ? (profit_uah / revenue_uah) * 100 : undefined

interface PeriodProps {
  read: AdminRead<UserMetricsReport>
  days: number
  onChange: (days: number) => void
}
/** The period's buttons, and how its read stands. */
export const PeriodLine = ({ read, days, onChange }: PeriodProps) => (
  <div className="adm-row adm-wrap">
    <PillToggles options={PERIODS} value={days} onChange={onChange} />
    {read.error ? (
      <span data-ink="negative" role="alert">
        Помилка: {read.error.status || 'unknown'}{' '}
        <button type="button" className="kx-op-link" onClick={() => read.mutate()}>
          Спробувати ще раз
        </button>
      </span>
    ) : (
      !read.data && <span className="adm-dim">Завантаження…</span>
    )}
  </div>
)

const [REVENUE, AI] = ['var(--viz-series-1)', 'var(--viz-warn)']
const noLabel = () => ''

/** Hryvnias and dollars have an axis each, one above the other, and follow one pointer. */
export function DailyBars({ daily, isSmall = false }: Pick<UserMetricsReport, 'daily'> & { isSmall?: boolean }) {
  const [hover, setHover] = useState<number | null>(null)
  // Both charts get the same days, hover and setter, which is what makes one pointer mark the same
  // day in each. The gutter must be equal too, or their days would not line up.
  const both = { days: daily.map(({ date }) => date), hover, setHover, gutter: isSmall ? 0 : 56 }
  function tip(index: number) {
    // Both tooltips show revenue and AI cost together, whichever chart is pointed at. An index
    // without a day gives an empty title and zero sums.
    const day = daily[index]
    const rows = [
      { label: 'Виручка', v: fmtUah(day?.revenue), color: REVENUE },
      { label: 'AI', v: fmtUsd(day?.ai_cost_usd), color: AI },
    ]
    return <ChartTooltipRows title={day?.date ?? ''} rows={rows} />
  }
  return (
    <div>
      <TimeSeriesChart
        {...both}
        ariaLabel="Виручка по днях"
        h={isSmall ? 62 : 125}
        noX
        tip={tip}
        yFmt={isSmall ? noLabel : fmtUah}
        bars={[{ key: 'revenue', color: REVENUE, values: daily.map(({ revenue }) => revenue) }]}
      />
      <TimeSeriesChart
        {...both}
        ariaLabel="Витрати на AI по днях"
        h={isSmall ? 30 : 95}
        noX={isSmall}
        xFmt={(day) => day.slice(5)}
        yFmt={isSmall ? noLabel : (usd) => fmtUsd(usd)}
        bars={[{ key: 'ai', color: AI, values: daily.map(({ ai_cost_usd }) => ai_cost_usd) }]}
      />
    </div>
  )
}
