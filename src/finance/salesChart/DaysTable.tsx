/*
 * Lists the same days as the chart in figures, one row a day in the order of the series. Whole
 * columns go when revenue is hidden or no day has a profit; a single day without a profit keeps
 * its cell and shows a dash.
 */
import { formatWeekdayDayMonth } from '@/core/dayTexts'
import { formatNumber } from '@/core/format'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import type { OverviewSeries } from './series'

/**
 * Takes the series and not the chart's points, so the rows stay daily even where the chart draws
 * weeks or months.
 */
export function DaysTable({ series, isRevenueHidden }: { series: OverviewSeries; isRevenueHidden: boolean }) {
  const M = useMoneyFormat()
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be reachable by keyboard
    <section className="ov-days kx-scroll-thin" aria-label="Продажі по днях" tabIndex={0}>
      <table className="ov-table">
        <thead>
          <tr>
            <th scope="col">День</th>
            {!isRevenueHidden && <th scope="col">Виручка</th>}
            {series.hasProfit && <th scope="col">Прибуток</th>}
            <th scope="col">Замовлень</th>
          </tr>
        </thead>
        <tbody>
          {series.points.map(({ day, revenue, profit, orders }) => (
            <tr key={day}>
              <th scope="row">{formatWeekdayDayMonth(day)}</th>
              {!isRevenueHidden && <td>{M.money(revenue)}</td>}
              {series.hasProfit && <td>{profit === null ? '—' : M.money(profit)}</td>}
              <td>{formatNumber(orders)}</td>
            </tr>
          ))}
        </tbody>
      </table>
    </section>
  )
}
