/*
 * Explains under a report what its figures count and what they leave out: the basis of the
 * turnover, the turnover with unknown fees, and the turnover of goods without a cost. The last
 * note can unfold the list of those goods for the same range of dates.
 */
import { Info, TriangleAlert } from 'lucide-react'
import { useState } from 'react'
import { formatUah } from '@/core/format'
import type { DateRange } from '../financePeriods'
import { BY_CABINET, type PnlReport, unknownFeeText } from '../pnl'
import { NoCogsList } from './NoCogsList'

/** What the figures count, and what they have to leave out. */
export function PnlNotes({ report, range }: { report: PnlReport | undefined; range: DateRange }) {
  const [areGoodsShown, showGoods] = useState(false)
  // A missing report or field counts as 0, and 0 hides the note, so no warning shows before the
  // figures are there.
  const withoutCost = report?.totals.revenue_without_cogs ?? 0
  const withoutFee = report?.totals.revenue_without_fee ?? 0
  // NoCogsList is mounted only once it is unfolded, so its read is not made for those who never
  // open it. It also goes away when the sum without cost drops to 0.
  return (
    <div className="kx-stack">
      <p className="fin-remark">
        <Info size={14} aria-hidden="true" />
        <span>
          Оборот — прийняті, відправлені й виконані замовлення за датою створення, без скасованих, відмов і повернених.{' '}
          {report?.group === 'fop' && BY_CABINET} {report?.allocation_note}
        </span>
      </p>
      {withoutFee > 0 && (
        <p className="fin-remark">
          <Info size={14} aria-hidden="true" />
          <span>{unknownFeeText(formatUah(withoutFee))}</span>
        </p>
      )}
      {withoutCost > 0 && (
        <p className="fin-remark" data-tone="warning">
          <TriangleAlert size={14} aria-hidden="true" />
          <span>
            У товарів на {formatUah(withoutCost)} обороту немає собівартості — у валовий прибуток вони не входять.{' '}
            <button
              type="button"
              className="kx-op-link"
              aria-expanded={areGoodsShown}
              onClick={() => showGoods(!areGoodsShown)}
            >
              {areGoodsShown ? 'Сховати товари' : 'Показати товари'}
            </button>
          </span>
        </p>
      )}
      {withoutCost > 0 && areGoodsShown && <NoCogsList range={range} />}
    </div>
  )
}
