/*
 * Breaks the KPI feed down by marketplace, in a table that may turn into a list on narrow screens.
 * The rows come from `kpi.data.by_marketplace`, while the buyout percentages arrive in a separate
 * record and are joined to them by marketplace. The small helpers inside the component serve both
 * shapes: the table uses them as cells, and the list gets them joined into its `extra` line.
 */
import type { Feed } from '@/core/api/useFeed'
import { formatPercent } from '@/core/figures'
import { dotted } from '@/core/format'
import { DeltaBadge } from '@/ui_kit/charts/DeltaBadge'
import type { BuyoutRecord } from '../feeds'
import { type HiddenFigures, isCommissionUnknown, type KpiRecord, type MarketplaceKpi } from '../kpi'
import { marketplaceColor, marketplaceLabel } from '../marketplaces'
import { Awaited, OverviewCard, SkeletonRows } from './OverviewCard'
import { OverviewTable } from './OverviewTable'
import { useSalesColumns } from './salesColumns'

interface Props {
  kpi: Feed<KpiRecord>
  buyout: BuyoutRecord | undefined
  hid: HiddenFigures
  isMobile: boolean
}

/**
 * The test is on the type, so a percentage of 0 still gets its text; null and undefined give false
 * instead.
 */
const named = (name: string, pct: number | null | undefined) =>
  typeof pct === 'number' && `${name} ${formatPercent(pct)}`

export function MarketplacesCard({ kpi, buyout, hid, isMobile }: Props) {
  // Falls back to an empty list so that the hook below runs on each render, also while there is no
  // data.
  const rows = kpi.data?.by_marketplace ?? []
  const sales = useSalesColumns(rows, hid)
  const buyoutOf = (row: MarketplaceKpi) =>
    buyout?.by_marketplace.find(({ marketplace }) => marketplace === row.marketplace)?.pct
  // A previous revenue that is missing or 0 leaves nothing to compare with and gives null: the
  // table then shows a dash, the list leaves the part out.
  const changeOf = ({ revenue, prev }: MarketplaceKpi) =>
    !hid.revenue && prev?.revenue ? (
      <DeltaBadge cur={revenue} old={prev.revenue} title="виручка до минулого періоду" />
    ) : null

  const commissionOf = (row: MarketplaceKpi) =>
    isCommissionUnknown(row) ? 'невідома' : formatPercent(row.commission_pct)

  // The separator appears only between two present parts; one alone is returned as it is. A
  // commission that came out as a dash is dropped here, but an unknown one is still named.
  function extraOf(row: MarketplaceKpi) {
    const commission = commissionOf(row)
    const texts = [named('викуп', buyoutOf(row)), !hid.commission && commission !== '—' && `комісія ${commission}`]
    const text = dotted(...texts)
    const change = changeOf(row)
    if (!text || !change) return text || change
    return (
      <>
        {text} · {change}
      </>
    )
  }

  return (
    <OverviewCard title="Майданчики" stale={kpi.isStale}>
      {!kpi.data && (
        <Awaited feed={kpi}>
          <SkeletonRows count={2} />
        </Awaited>
      )}
      {kpi.data && (
        <OverviewTable<MarketplaceKpi>
          rows={rows}
          isMobile={isMobile}
          cols={[
            hid.revenue ? sales.orders : sales.revenue,
            ...sales.profit,
            !hid.commission && !hid.revenue && { label: 'Комісія', cell: commissionOf },
            { label: 'Викуп', cell: (row) => formatPercent(buyoutOf(row)) },
            !hid.revenue && { label: 'Зміна', cell: (row) => changeOf(row) ?? '—' },
          ]}
          lineOf={(row) => ({
            key: row.marketplace,
            name: marketplaceLabel(row.marketplace),
            dot: marketplaceColor(row.marketplace),
            extra: extraOf(row),
            ...sales.figuresOf(row),
          })}
        />
      )}
    </OverviewCard>
  )
}
