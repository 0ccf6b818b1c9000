/*
 * Boils the days down to a best day, a daily mean and a change against the month before, all read
 * from the one field that the hidden revenue leaves to choose. The mean divides by the days of the
 * period, those without sales included.
 */
import { formatWeekdayDayMonth } from '@/core/dayTexts'
import { formatNumber, pluralUk } from '@/core/format'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import { DeltaBadge } from '@/ui_kit/charts/DeltaBadge'
import { type SalesPoint, soldMonthBefore } from './series'

/** Three figures over the days: of their revenue, or of their orders where that is hidden. */
export function ChartSummary({ days, isRevenueHidden }: { days: readonly SalesPoint[]; isRevenueHidden: boolean }) {
  const M = useMoneyFormat()
  const field = isRevenueHidden ? 'orders' : 'revenue'
  const written = (figure: number) => (isRevenueHidden ? formatNumber(figure) : M.money(figure))
  // Without an initial value an empty list would throw here; MoneyChartCard draws this only once
  // some day has sales. On a tie the earlier day stays.
  const best = days.reduce((leader, day) => (day[field] > leader[field] ? day : leader))
  const sum = days.reduce((all, day) => all + day[field], 0)
  // Zero when the days carry no earlier figures or nothing was sold then; either way the third
  // figure is dropped.
  const sumBefore = soldMonthBefore(days, field)
  return (
    <dl className="ov-facts">
      <div title={formatWeekdayDayMonth(best.day)}>
        <dt>Найкращий день</dt>
        <dd>{written(best[field])}</dd>
      </div>
      <div title={`за ${days.length} ${pluralUk(days.length, 'день', 'дні', 'днів')}`}>
        <dt>Середній день</dt>
        <dd>{written(sum / days.length)}</dd>
      </div>
      {sumBefore !== 0 && (
        <div title={`ті самі дні місяцем раніше: ${written(sumBefore)}`}>
          <dt>До минулого місяця</dt>
          <dd>
            <DeltaBadge cur={sum} old={sumBefore} size={15} />
          </dd>
        </div>
      )}
    </dl>
  )
}
