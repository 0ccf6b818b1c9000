/*
 * Shows the period in one main figure, with its change against the previous period, links to fill
 * in missing costs, and the daily average. `headline` chooses the metric and reads its value; the
 * card decides between figures, error and skeleton. The total comes from one feed and the number
 * of days from another, so the pace appears only when neither is stale.
 */
import type { Feed } from '@/core/api/useFeed'
import { dotted, formatNumber, pluralUk } from '@/core/format'
import { isFirstLoad, useSyncState } from '@/core/sync'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import { DeltaBadge } from '@/ui_kit/charts/DeltaBadge'
import { type DailySalesRow, type HiddenFigures, isProfitPartial, type KpiRecord, withoutCostText } from '../kpi'
import {
  type Comparison,
  explanation,
  headlineKey,
  KPI_METRICS,
  paceOf,
  primaryKpi,
  readMetric,
  sideText,
} from './headline'
import { FeedProblem, MoneyFigure, type Pages, Skeleton } from './OverviewCard'

interface Props extends Comparison, Pages {
  kpi: Feed<KpiRecord>
  daily: Feed<DailySalesRow[]>
  hid: HiddenFigures
}

/** The period in one figure. */
export function MainKpiCard({ kpi, daily, ...rest }: Props) {
  // While either feed is stale the days are withheld: dividing the sum of one period by the days
  // of another would give a false average.
  const isStale = kpi.isStale || daily.isStale
  // Figures that are there win over an error. Without a record, the label is still chosen from the
  // rights alone.
  return (
    <section className="kx-card ov-card ov-main" aria-label="Головний показник" aria-busy={isStale}>
      {kpi.data ? (
        <Headline record={kpi.data} days={isStale ? undefined : daily.data?.length} {...rest} />
      ) : kpi.error ? (
        <>
          <h2 className="ov-label">{KPI_METRICS[primaryKpi(undefined, rest.hid)].label}</h2>
          <p className="ov-figure">—</p>
          <FeedProblem feed={kpi} what="показники" />
        </>
      ) : (
        <div className="ov-skeletons">
          <Skeleton h={12} w={80} />
          <Skeleton h={38} w="56%" />
          <Skeleton h={11} w="40%" />
          <Skeleton h={36} />
        </div>
      )}
    </section>
  )
}

function Headline(props: Omit<Props, 'kpi' | 'daily'> & { record: KpiRecord; days: number | undefined }) {
  const { record, days, hid, hasPage, onNavigate } = props
  const M = useMoneyFormat()
  const key = headlineKey(record, hid, hasPage('finance'))
  const { label, field, hint } = KPI_METRICS[key]
  const { value, old, isMoney, oldHint } = readMetric(key, record, props, M)
  // A null old value means there is nothing to compare with, so only the side text is left; if
  // that is empty too, the whole line goes.
  const context = dotted(old !== null && 'до минулого періоду', sideText(key, record, M))
  const missing = record.items_without_cogs ?? 0
  const missingHint = `без собівартості: ${missing} ${pluralUk(missing, 'позиція', 'позиції', 'позицій')}`
  // A money metric without a value is not drawn as a sum and gets no pace.
  const isSum = isMoney && value !== null

  // The first link needs a profit of exactly null, which means no cost is known; undefined means
  // that the person may not see it. The second appears when the headline is profit or net profit
  // and covers under 90% of revenue: with 200 of 1000 lacking costs, it tells of 80%. Both need
  // the stock page, where they lead.
  return (
    <>
      <h2 className="ov-label" title={hint}>
        {label}
      </h2>
      <p className="ov-figure">{isSum ? <MoneyFigure sum={value} /> : formatNumber(value)}</p>
      {context && (
        <p className="ov-context" title={[oldHint, ...explanation(key, record, M)].filter(Boolean).join('\n')}>
          <DeltaBadge cur={value} old={old} size={13} /> {context}
        </p>
      )}
      {!hid.profit && record.profit === null && hasPage('stock') && (
        <button
          type="button"
          className="ov-link"
          title={missing > 0 ? missingHint : undefined}
          onClick={() => onNavigate('stock')}
        >
          Вкажіть собівартість, щоб бачити прибуток
        </button>
      )}
      {field.endsWith('profit') && isProfitPartial(record) && hasPage('stock') && (
        <button type="button" className="ov-link" title="Вказати собівартість" onClick={() => onNavigate('stock')}>
          {withoutCostText(M.money(record.revenue_without_cogs))}
        </button>
      )}
      {isSum && days ? <Pace sum={value} days={days} /> : null}
    </>
  )
}

/**
 * Needs at least one day, which the caller checks: 90 000 over 30 days is 3 000 a day.
 */
function Pace({ sum, days }: { sum: number; days: number }) {
  const M = useMoneyFormat()
  // During the first load the sales are still coming in, so no projection is made from them.
  const pace = isFirstLoad(useSyncState()) ? undefined : paceOf(sum, days)
  return (
    <dl className="ov-facts ov-foot">
      <div>
        <dt>У середньому за день</dt>
        <dd>{M.money(sum / days)}</dd>
      </div>
      {pace && (
        <div>
          <dt>{pace.label}</dt>
          <dd>≈ {M.money(pace.sum)}</dd>
        </div>
      )}
    </dl>
  )
}
