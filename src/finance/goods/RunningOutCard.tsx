/*
 * Shows the goods that run out soon and, in the foot, what the stock is worth. The two come from
 * separate feeds, so either can be shown while the other waits or fails. The wording, the urgency
 * and the choice of cost or selling price come from `runningOut`.
 */
import type { Feed } from '@/core/api/useFeed'
import { formatNumber } from '@/core/format'
import { handOff } from '@/core/handoff'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import type { LowStockRow, StockValueRecord } from '../feeds'
import type { HiddenFigures } from '../kpi'
import { Awaited, FeedProblem, OverviewCard, type Pages, SkeletonRows } from '../overview/OverviewCard'
import { isOut, stockWorth, supplyText, urgencyOf } from './runningOut'
import './goods.css'

interface Props extends Pages {
  low: Feed<LowStockRow[]>
  stockValue: Feed<StockValueRecord>
  hid: HiddenFigures
}

export function RunningOutCard({ low, stockValue, hid, hasPage, onNavigate }: Props) {
  const M = useMoneyFormat()
  // Undefined while nothing has come or the person may see neither basis; the foot is then left
  // out.
  const worth = stockWorth(stockValue.data, hid)
  // The filter is handed over along with the move to the stock page, so that the link leads to the
  // goods that are low and not to the full list.
  const showAll = () => handOff('apply-filter:stock', { key: 'low' }, () => onNavigate('stock'))
  return (
    <OverviewCard
      title="Закінчується"
      stale={low.isStale}
      right={
        hasPage('stock') && (
          <button type="button" className="ov-link" onClick={showAll}>
            Усі на складі
          </button>
        )
      }
    >
      {low.data ? (
        <Supplies rows={low.data} />
      ) : (
        <Awaited feed={low}>
          <SkeletonRows count={3} h={26} />
        </Awaited>
      )}
      {worth && (
        <p className="ov-foot ov-line ov-worth" title={worth.basis}>
          <span>
            Склад на суму <span className="ov-muted">· {worth.basis}</span>
          </span>
          <b className="ov-num">{M.money(worth.sum)}</b>
        </p>
      )}
      <FeedProblem feed={stockValue} what="вартість складу" />
    </OverviewCard>
  )
}

function Supplies({ rows }: { rows: readonly LowStockRow[] }) {
  if (rows.length === 0) return <p className="ov-empty">Запасу вистачає на 30+ днів</p>
  // Only the first four are listed, in the order of the feed. `data-out` becomes undefined instead
  // of false, because React would write false out as an attribute and a selector on its presence
  // would match.
  return (
    <ul className="ov-list ov-supplies">
      {rows.slice(0, 4).map((row) => (
        <li key={`${row.product_id} ${row.sku}`}>
          <div className="ov-line">
            <span>{row.name}</span>
            <span className="ov-num" data-tone={urgencyOf(row)} data-out={isOut(row) || undefined}>
              {formatNumber(row.quantity_in_stock)} шт
            </span>
          </div>
          <p className="ov-note">{supplyText(row)}</p>
        </li>
      ))}
    </ul>
  )
}
