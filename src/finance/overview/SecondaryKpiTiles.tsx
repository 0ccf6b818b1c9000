/*
 * Draws one small tile for each metric key it is given, with the figure and its change against the
 * period before. The choice of keys is the caller's; `readMetric` turns a key into its value, old
 * value and hint, and the tile only formats them.
 */
import type { Feed } from '@/core/api/useFeed'
import { formatNumber } from '@/core/format'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import { DeltaBadge } from '@/ui_kit/charts/DeltaBadge'
import type { KpiRecord } from '../kpi'
import { type Comparison, KPI_METRICS, type MetricKey, readMetric } from './headline'
import { MoneyFigure, Skeleton } from './OverviewCard'

interface Props extends Comparison {
  keys: readonly MetricKey[]
  kpi: Feed<KpiRecord>
}

export function SecondaryKpiTiles({ keys, kpi, ...comparison }: Props) {
  const M = useMoneyFormat()
  // After a failed read the skeleton gives way to the formatted null, so a tile doesn't seem to
  // load forever.
  const isLoading = !kpi.data && !kpi.error
  return (
    <div className="ov-tiles" data-count={keys.length}>
      {keys.map((key) => {
        const { label, hint } = KPI_METRICS[key]
        const { value, old, isMoney, oldHint } = readMetric(key, kpi.data, comparison, M)
        // A null goes to `formatNumber` even for money, since `MoneyFigure` needs a real number.
        const figure = isMoney && value !== null ? <MoneyFigure sum={value} /> : formatNumber(value)
        return (
          <section
            key={key}
            className="kx-card ov-card ov-tile"
            aria-label={label}
            aria-busy={kpi.isStale}
            title={hint}
          >
            <div className="ov-line">
              <span className="ov-label ov-cut">{label}</span>
              <DeltaBadge cur={value} old={old} title={oldHint} />
            </div>
            {isLoading ? <Skeleton h={22} w="70%" /> : <p className="ov-figure">{figure}</p>}
          </section>
        )
      })}
    </div>
  )
}
