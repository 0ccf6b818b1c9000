/*
 * Turns the point under the pointer into a titled list of figures with an optional foot.
 * DayTooltip picks the title by whether the point is one day or a bucket, rowsOf builds the rows
 * in display order, and footOf adds remarks that make sense for a single day only.
 */
import { formatDateRange, formatDayMonth, formatWeekdayDayMonth } from '@/core/dayTexts'
import { changePct, formatAdaptiveDecimal, formatPercent } from '@/core/figures'
import { formatNumber, pluralUk } from '@/core/format'
import { kyivToday } from '@/core/time'
import { type MoneyFormat, useMoneyFormat } from '@/core/useMoneyFormat'
import { ChartTooltipRows, type TooltipRow } from '@/ui_kit/charts/ChartTooltipRows'
import { ACCENT, MUTED, NEUTRAL } from './chartTabs'
import { averageCheck, marginOf, type SalesPoint } from './series'

function rowsOf(point: SalesPoint, isRevenueHidden: boolean, M: MoneyFormat): TooltipRow[] {
  const { revenue, orders, profit, before } = point
  const margin = marginOf(point)
  const rows: TooltipRow[] = []
  if (!isRevenueHidden) rows.push({ v: M.money(revenue), label: 'Виручка', color: NEUTRAL })
  // Profit is judged apart from revenue, so it can show while revenue is hidden. The margin joins
  // the label only where some revenue has a known cost.
  if (profit !== null) {
    const label = margin === null ? 'Прибуток' : `Прибуток · маржа ${formatPercent(margin)}`
    rows.push({ v: M.money(profit), label, color: ACCENT })
  }
  rows.push({ v: formatNumber(orders), label: pluralUk(orders, 'Замовлення', 'Замовлення', 'Замовлень') })
  if (isRevenueHidden) return rows
  // Without orders averageCheck gives null, so the row is left out.
  if (orders > 0) rows.push({ v: M.money(averageCheck(point)), label: 'Середній чек' })
  if (before) {
    // The sign is written by hand, hence the absolute value; no change at all reads as plus. A
    // null change leaves just the date of the earlier day.
    const change = changePct(revenue, before.revenue)
    const changed = change === null ? '' : ` · ${change < 0 ? '−' : '+'}${formatAdaptiveDecimal(Math.abs(change))}%`
    rows.push({ v: M.money(before.revenue), label: `${formatDayMonth(before.day)}${changed}`, color: MUTED })
  }
  return rows
}

function footOf({ day, top, orders }: SalesPoint) {
  const isToday = day === kyivToday()
  // Gives false, thus no foot, for a past day that has orders but no top item.
  if (!top && !isToday) return orders === 0 && 'Продажів цього дня не було'
  return (
    <>
      {top && (
        <div className="ov-tip-hit">
          <span className="ov-cut">Хіт дня: {top.name}</span> · {formatNumber(top.qty)} шт
        </div>
      )}
      {isToday && 'сьогодні ще не закінчився'}
    </>
  )
}

/** The figures of the day, week or month that is pointed at. */
export function DayTooltip(props: { point: SalesPoint | undefined; isDay: boolean; isRevenueHidden: boolean }) {
  const { point, isDay, isRevenueHidden } = props
  const M = useMoneyFormat()
  if (!point) return null
  return (
    <ChartTooltipRows
      title={isDay ? formatWeekdayDayMonth(point.day) : formatDateRange(point.day, point.last)}
      rows={rowsOf(point, isRevenueHidden, M)}
      foot={isDay && footOf(point)}
    />
  )
}
