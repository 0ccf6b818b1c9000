/*
 * Decides which metric is the headline, which ones become tiles, and what is said about each.
 * `primaryKpi` makes the basic choice from what is known and what is hidden; `secondaryKpis` and
 * `headlineKey` build on it, so a change there moves all three. The chosen key then leads through
 * `KPI_METRICS` to the field that `readMetric` reads, and to the side text and explanation.
 */
import { formatNumber } from '@/core/format'
import type { MoneyFormat } from '@/core/useMoneyFormat'
import {
  type HiddenFigures,
  isAfterExpenses,
  type KpiFigures,
  type KpiRecord,
  marginText,
  ordersText,
  profitShare,
} from '../kpi'

export type MetricKey = 'profit' | 'net_profit' | 'net_payout' | 'revenue' | 'orders' | 'aov'

interface Metric {
  label: string
  /**
   * Breakdown and expenses are left out because they are objects, not single figures that can be
   * shown or compared.
   */
  field: Exclude<keyof KpiFigures, 'breakdown' | 'expenses'>
  hint?: string
}

export const KPI_METRICS: Record<MetricKey, Metric> = {
  profit: { label: 'Прибуток', field: 'profit' },
  net_profit: {
    label: 'Чистий прибуток',
    field: 'net_profit',
    hint: 'Прибуток мінус ваші витрати з «Фінансів»: оренда, зарплати, реклама…; графік — прибуток по днях до витрат',
  },
  net_payout: {
    label: 'Після утримань',
    field: 'net_payout',
    hint: 'Виручка мінус комісія майданчика, прийом оплати, частинами, накладений платіж, доставка за ваш рахунок і втрати на відмовах — без собівартості',
  },
  revenue: { label: 'Виручка', field: 'revenue' },
  orders: { label: 'Замовлень', field: 'orders_count' },
  aov: { label: 'Середній чек', field: 'avg_order_value', hint: 'Виручка ÷ кількість замовлень' },
}

/** Profit where it can be shown, else what is closest to it. */
export function primaryKpi(kpi: KpiFigures | undefined, hid: HiddenFigures): MetricKey {
  // Before the record arrives each field counts as known, so the choice then depends on the hidden
  // figures alone.
  const isKnown = (field: Metric['field']) => !kpi || typeof kpi[field] === 'number'
  if (!hid.profit && isKnown('profit')) return 'profit'
  // Has to come before the last line, whose two results are both sums of money tied to the
  // revenue.
  if (hid.revenue) return 'orders'
  return !hid.commission && isKnown('net_payout') ? 'net_payout' : 'revenue'
}

export function secondaryKpis(kpi: KpiFigures | undefined, hid: HiddenFigures): MetricKey[] {
  const open: MetricKey[] = hid.revenue ? ['orders'] : ['revenue', 'net_payout', 'orders', 'aov']
  // The headline isn't repeated among the tiles. With nothing hidden and a profit of null,
  // `net_payout` is the headline and revenue, orders and average order remain.
  return open.filter((key) => key !== primaryKpi(kpi, hid) && !(key === 'net_payout' && hid.commission))
}

/** The large figure: net profit in place of profit once there are expenses that this person may see. */
export function headlineKey(kpi: KpiFigures, hid: HiddenFigures, maySeeExpenses: boolean): MetricKey {
  const key = primaryKpi(kpi, hid)
  // Only a profit headline can turn into net profit; where another metric stands in for the
  // profit, it stays.
  return key === 'profit' && isAfterExpenses(kpi, maySeeExpenses) ? 'net_profit' : key
}

export interface Comparison {
  period: string
  /** The days of the period before. */
  prevWords: string | undefined
}

/** A figure, and the same of the period before, where there is one. */
export function readMetric(
  key: MetricKey,
  kpi: KpiRecord | undefined,
  { period, prevWords }: Comparison,
  M: MoneyFormat,
) {
  const { field } = KPI_METRICS[key]
  const isMoney = key !== 'orders'
  // Uses `??`, so a real 0 is kept and only a missing figure becomes null.
  const value = kpi?.[field] ?? null
  // The whole time has no period before it, so nothing is compared even if the record carries
  // `prev`.
  const old = period === 'all' ? null : (kpi?.prev?.[field] ?? null)
  const oldText = isMoney ? M.money(old) : formatNumber(old)
  return {
    value,
    old,
    isMoney,
    oldHint: old === null ? undefined : `до ${prevWords ?? 'минулого періоду'}: ${oldText}`,
  }
}

export function sideText(key: MetricKey, kpi: KpiFigures, M: MoneyFormat): string | undefined {
  if (key === 'net_profit') return `до витрат ${M.money(kpi.profit)}`
  // Without a margin text the profit falls through to the last line and gets no side text.
  if (key === 'profit' && marginText(kpi)) return `маржа ${marginText(kpi)}`
  return key === 'revenue' ? ordersText(kpi.orders_count) : undefined
}

/** What the large figure is made of, line by line. */
export function explanation(key: MetricKey, kpi: KpiFigures, M: MoneyFormat): string[] {
  const { avg_order_value } = kpi
  const lines: string[] = []
  if (key === 'net_profit') {
    lines.push(`прибуток ${M.money(kpi.profit)} мінус ваші витрати ${M.money(kpi.expenses?.total)}`)
    if (marginText(kpi)) lines.push(`маржа до витрат ${marginText(kpi)}`)
  }
  // The share of revenue with known costs qualifies only the two profit metrics; for the others it
  // stays null and adds no line.
  const share = key === 'profit' || key === 'net_profit' ? profitShare(kpi) : null
  if (share !== null) lines.push(`собівартість відома для ${share}% виручки`)
  if (key === 'net_payout') lines.push('виручка мінус комісія майданчика й утримання')
  if (key === 'revenue' && avg_order_value) lines.push(`середній чек ${M.money(avg_order_value)}`)
  return lines
}

/** What a sum of so many days would come to at the same pace; a year's sum needs no projection. */
export function paceOf(sum: number, days: number): { label: string; sum: number } | undefined {
  // Divides by `days`, which must therefore be above 0. 14 days with 7 000 give 500 a day, so 15
  // 000 a month; 30 days with 60 000 give 2 000 a day, so 730 000 a year.
  if (days < 28) return { label: 'У такому темпі за місяць', sum: (sum / days) * 30 }
  return days < 300 ? { label: 'У такому темпі за рік', sum: (sum / days) * 365 } : undefined
}
