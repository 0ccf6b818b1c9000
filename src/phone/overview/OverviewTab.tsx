/*
 * Draws the phone's overview for the chosen scope and period: what needs attention, the key
 * figures, where the money goes and a turnover chart. OverviewTab reads the figures and the daily
 * sales separately, so failed daily sales leave the figures standing and have a retry of their
 * own. KpiOverview settles which figures the user may see and whether profit is taken after
 * expenses, and hands that same choice to MoneyBreakdown.
 */
import { formatPercent } from '@/core/figures'
import { dotted } from '@/core/format'
import {
  isAfterExpenses,
  isCommissionUnknown,
  isProfitPartial,
  type KpiRecord,
  marginText,
  profitShare,
} from '@/finance/kpi'
import { MobileStatCard, Waiting } from '../controls'
import { mobileFormatMoney } from '../format'
import { usePhone } from '../main/phoneContext'
import { PeriodButton } from '../PeriodButton'
import { periodText } from '../period'
import { marketplaceLabel } from '../vocab'
import { AttentionList } from './AttentionList'
import { MoneyBreakdown } from './MoneyBreakdown'
import { useDailySales, useKpi } from './overviewData'
import { TurnoverChart } from './TurnoverChart'
import './overview.css'

export function OverviewTab({ period, onPeriodChange }: { period: string; onPeriodChange: (period: string) => void }) {
  const { entry, marketplace, orders, perm } = usePhone()
  const kpi = useKpi(orders.scope, period)
  // Takes no period: the chart keeps its 90 days whatever PeriodButton is set to.
  const daily = useDailySales(orders.scope)
  const heading = dotted(marketplaceLabel(marketplace), entry.name, periodText(period))
  // The chart waits for the figures, because their revenue helps tell whether turnover may be
  // shown: an undefined field or a 'revenue' entry in perm.fin keeps it away.
  return (
    <>
      <AttentionList />
      <div className="ph-toolbar">
        <h2 className="ph-caption ph-grow">{heading}</h2>
        <PeriodButton value={period} onChange={onPeriodChange} />
      </div>
      {kpi.data ? (
        <KpiOverview kpi={kpi.data} />
      ) : (
        <Waiting error={kpi.error && 'Не вдалось завантажити огляд'} onRetry={kpi.mutate} />
      )}
      {kpi.data?.revenue !== undefined && !perm.fin.has('revenue') && <Turnover daily={daily} />}
    </>
  )
}

function Turnover({ daily: { data, error, mutate } }: { daily: ReturnType<typeof useDailySales> }) {
  // While loading, nothing is drawn; an error matters only as long as there is no data to draw.
  if (!data) return error ? <Waiting error="Не вдалось завантажити обіг за днями" onRetry={mutate} /> : null
  return Array.isArray(data) && data.length > 0 ? <TurnoverChart daily={data} /> : null
}

const percent = (value: number | null | undefined) => (typeof value === 'number' ? formatPercent(value) : null)

/**
 * The checks go from the widest gap down: no profit at all, then profit from a part of the
 * revenue, and the margin only after both. A partial profit thus names its share of revenue
 * instead of a margin that would seem to cover everything.
 */
function profitNote(kpi: KpiRecord) {
  if (typeof kpi.profit !== 'number') return 'собівартість не вказана'
  if (isProfitPartial(kpi)) return `лише з ${profitShare(kpi)}% виручки`
  const margin = marginText(kpi)
  return margin && `маржа ${margin}`
}

function KpiOverview({ kpi }: { kpi: KpiRecord }) {
  // The set fin holds the hidden fields, and one hidden field among those asked is enough to hide
  // a card. For isSub a field left undefined counts as hidden too, while null does not: a null
  // profit keeps its card and shows a dash.
  const { fin, isSub, act } = usePhone().perm
  /** Once the owner has hidden a figure, the next answer leaves it out. */
  const isShown = (...fields: (keyof KpiRecord)[]) =>
    !fields.some((field) => fin.has(field) || (isSub && kpi[field] === undefined))
  const isNet = isAfterExpenses(kpi, act('finance'))
  // Either figure may be missing; the card then shows a dash in green, because neither
  // Number(undefined) nor Number(null) is below 0.
  const profit = isNet ? kpi.net_profit : kpi.profit
  return (
    <>
      <section className="ph-card ph-turnover">
        <span className="ph-label">Обіг</span>
        <b>{isShown('revenue') ? mobileFormatMoney(kpi.revenue) : '—'}</b>
        <p>
          <span>{kpi.orders_count} замовлень</span>
          {isShown('revenue') && <span>середній чек {mobileFormatMoney(kpi.avg_order_value)}</span>}
        </p>
      </section>
      <div className="ph-two">
        {isShown('profit') && (
          <MobileStatCard
            label={isNet ? 'Чистий прибуток' : 'Прибуток'}
            value={typeof profit === 'number' ? mobileFormatMoney(profit) : '—'}
            sub={isNet ? `до витрат ${mobileFormatMoney(kpi.profit)}` : profitNote(kpi)}
            accent={Number(profit) < 0 ? 'var(--kx-red)' : 'var(--kx-green)'}
          />
        )}
        {isShown('commission') && (
          <MobileStatCard
            label="Комісія"
            value={isCommissionUnknown(kpi) ? '—' : mobileFormatMoney(kpi.commission)}
            sub={isCommissionUnknown(kpi) ? 'невідома' : (percent(kpi.commission_pct) ?? '—')}
            accent="var(--kx-amber)"
          />
        )}
        {isShown('commission', 'revenue') && (
          <MobileStatCard
            label="Після утримань"
            value={mobileFormatMoney(kpi.net_payout)}
            sub="мінус комісія й утримання"
          />
        )}
        {isShown('cogs') && (
          <MobileStatCard
            label="Собівартість"
            value={kpi.cogs ? mobileFormatMoney(kpi.cogs) : '—'}
            sub={Boolean(kpi.items_without_cogs) && `без собівартості: ${kpi.items_without_cogs}`}
          />
        )}
      </div>
      {isShown('profit', 'commission', 'revenue') && <MoneyBreakdown kpi={kpi} isNet={isNet} />}
    </>
  )
}
