/*
 * Compares the ФОПи by sales, one row for each shop, the largest revenue first. The columns and
 * figures that sales tables share come from `useSalesColumns`; the average order is added here.
 * Columns of closed figures are left out.
 */
import type { Feed } from '@/core/api/useFeed'
import { shortFop } from '@/core/shopNames'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import type { HiddenFigures, KpiByShopRecord, ShopKpi } from '../kpi'
import { ordersText } from '../kpi'
import { Awaited, OverviewCard, SkeletonRows } from './OverviewCard'
import { OverviewTable } from './OverviewTable'
import { useSalesColumns } from './salesColumns'

/** Neighbouring numbers get hues far apart. */
const hashColor = (id: number) => `hsl(${(id * 137) % 360}, 62%, 55%)`

export function FopsCard(props: { byShop: Feed<KpiByShopRecord>; hid: HiddenFigures; isMobile: boolean }) {
  const { byShop, hid, isMobile } = props
  const M = useMoneyFormat()
  // `toSorted` makes a new list, so the order inside the feed's own data stays untouched. Where
  // revenue is missing all rows compare as equal and keep the order in which they came.
  const rows = (byShop.data?.shops ?? []).toSorted((one, other) => (other.revenue ?? 0) - (one.revenue ?? 0))
  const sales = useSalesColumns(rows, hid)
  // Null covers a closed figure, a missing one and zero. The table shows a dash for it, while the
  // line of extras filters it out together with its separator and caption.
  const averageOf = ({ avg_order_value }: ShopKpi) =>
    !hid.revenue && avg_order_value ? M.money(avg_order_value) : null

  return (
    <OverviewCard title="ФОПи" stale={byShop.isStale}>
      {byShop.data ? (
        <OverviewTable<ShopKpi>
          rows={rows}
          isMobile={isMobile}
          cols={[
            !hid.revenue && sales.revenue,
            sales.orders,
            !hid.revenue && { label: 'Середній чек', cell: (row) => averageOf(row) ?? '—' },
            ...sales.profit,
          ]}
          lineOf={(row) => ({
            key: row.shop_id,
            name: shortFop(row.shop_name),
            dot: hashColor(row.shop_id),
            extra: [ordersText(row.orders_count), averageOf(row)].filter(Boolean).join(' · середній чек '),
            ...sales.figuresOf(row),
          })}
        />
      ) : (
        <Awaited feed={byShop}>
          <SkeletonRows count={2} />
        </Awaited>
      )}
    </OverviewCard>
  )
}
