import { type CSSProperties, memo } from 'react'
import { formatOwnSum } from '@/core/format'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { changed, PAGE_SIZES, type PageSize } from '../list/filters'
import type { UpdateFilters } from '../list/useOrdersState'
import type { OrderRecord } from '../order'
import { type ColumnKey, footerSegments, pageTotals } from './columns'

interface Props {
  rows: readonly OrderRecord[]
  columns: readonly ColumnKey[]
  tracks: CSSProperties
  seesTurnover: boolean
  pageSize: PageSize
  update: UpdateFilters
}

export const TableFoot = memo(function TableFoot(props: Props) {
  const { rows, columns, tracks, seesTurnover, pageSize, update } = props
  const totals = pageTotals(rows)
  const shown = (sum: number | undefined) => sum !== undefined && formatOwnSum(sum)
  return (
    <tfoot className="kx-table-foot" style={tracks}>
      <tr>
        {footerSegments(columns).map(({ money, span, hasTtn }, index) => (
          <td
            // biome-ignore lint/suspicious/noArrayIndexKey: the segments are the columns' runs, in their order
            key={index}
            colSpan={span}
            style={{ gridColumn: `span ${span}` }}
            className={money ? `c-${money}` : undefined}
          >
            {money === 'amount' && seesTurnover && (
              <b>
                {formatOwnSum(totals.amount)}&nbsp;<small>грн</small>
              </b>
            )}
            {money === 'commission' && shown(totals.commission)}
            {money === 'profit' && (
              <span className={(totals.profit ?? 0) < 0 ? 'ord-bad' : 'ord-good'}>{shown(totals.profit)}</span>
            )}
            {index === 0 && (
              <div className="ord-foot-start">
                <span className="lg-label">Разом на сторінці</span>
                <span>{rows.length} замовл.</span>
                <span title="Скільки замовлень показувати на сторінці">
                  <GlassSeg
                    size="sm"
                    ariaLabel="Скільки замовлень показувати на сторінці"
                    options={PAGE_SIZES.map((size) => [String(size), String(size)] as const)}
                    value={String(pageSize)}
                    onChange={(size) => update((now) => changed(now, { pageSize: Number(size) as PageSize }))}
                  />
                </span>
              </div>
            )}
            {hasTtn && seesTurnover && <PaymentTotals paid={totals.paid} awaited={totals.awaited} />}
          </td>
        ))}
      </tr>
    </tfoot>
  )
})

function PaymentTotals({ paid, awaited }: { paid: number; awaited: number }) {
  return (
    <div className="ord-foot-payments">
      <span title="Замовлення з онлайн-оплатою (Prom-оплата, картка, частинами), гроші за які вже надійшли. Післяплата сюди не входить.">
        оплачено <b className="ord-good">{formatOwnSum(paid)}</b>&nbsp;грн
      </span>
      <span title="Клієнт обрав онлайн-оплату, але ще не оплатив. Скасовані й післяплата не враховуються.">
        чекає оплати <b className={awaited > 0 ? 'ord-warn' : undefined}>{formatOwnSum(awaited)}</b>&nbsp;грн
      </span>
    </div>
  )
}
