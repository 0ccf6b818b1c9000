/*
 * Builds the columns and the card figures for rows of sales from one shared total, so that a bar
 * in a table and a share in a card agree for the same row. Hidden profit leaves an empty list of
 * columns, which a caller can spread without a check.
 */
import { formatNumber } from '@/core/format'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import { ProgressBar } from '@/ui_kit/charts/ProgressBar'
import { type HiddenFigures, type KpiFigures, marginText } from '../kpi'
import type { TableColumn } from './OverviewTable'

type Column = TableColumn<KpiFigures>

/** What the tables of marketplaces and of ФОПи have in common. */
export function useSalesColumns(rows: readonly KpiFigures[], hid: HiddenFigures) {
  const M = useMoneyFormat()
  // A total of 0 becomes 1, so the shares are 0 and not NaN. Revenues of 300 and 100 give a total
  // of 400 and shares of 75 and 25.
  const total = rows.reduce((sum, { revenue = 0 }) => sum + revenue, 0) || 1
  const shareOf = ({ revenue = 0 }: KpiFigures) => (revenue / total) * 100

  const revenue: Column = {
    label: 'Виручка',
    isWide: true,
    cell: (row) => (
      <span className="ov-share-value">
        <ProgressBar pct={shareOf(row)} op={0.85} />
        <b>{M.money(row.revenue)}</b>
      </span>
    ),
  }
  const orders: Column = { label: 'Замовлень', cell: (row) => formatNumber(row.orders_count) }
  const profit: Column[] = [
    { label: 'Прибуток', cell: (row) => (typeof row.profit === 'number' ? M.money(row.profit) : '—') },
    { label: 'Маржа', cell: (row) => marginText(row) ?? '—' },
  ]
  return {
    revenue,
    orders,
    profit: hid.profit ? [] : profit,
    // With revenue hidden there is no share, and the number of orders takes the main place.
    figuresOf: (row: KpiFigures) => ({
      share: hid.revenue ? null : shareOf(row),
      main: hid.revenue ? `${formatNumber(row.orders_count)} зам.` : M.money(row.revenue),
      side: !hid.profit && marginText(row) ? `маржа ${marginText(row)}` : undefined,
    }),
  }
}
