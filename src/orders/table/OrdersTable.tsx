import { type CSSProperties, memo, type SyntheticEvent, useMemo, useRef } from 'react'
import { getActiveShopId, useIsSlow } from '@/core/api'
import type { OrderDesk } from '../desk'
import type { OrderFilters, OrderSort } from '../list/filters'
import type { UpdateFilters } from '../list/useOrdersState'
import type { CrmStatusRecord, OrderRecord } from '../order'
import { useCrmStatuses, useViberTexts } from '../orderData'
import { useColumnPrefs } from './columnPrefs'
import { type ColumnKey, tableLayout, visibleColumns } from './columns'
import { OrderTableRow, type RowActions } from './OrderTableRow'
import { StickyHScroll } from './StickyHScroll'
import { TableFoot } from './TableFoot'
import { TableHead } from './TableHead'
import { ROW_HEIGHT, useGrowingCount } from './useGrowingCount'
import './OrdersTable.css'

interface Props {
  /** The page's orders, sorted. */
  rows: readonly OrderRecord[]
  /** What they answer. */
  query: string
  /** They belong to the filters before these: to be seen, not to be used. */
  isOld: boolean
  marketplace: string
  filters: OrderFilters
  update: UpdateFilters
  sort: OrderSort
  onSort: (key: string) => void
  expandedId: number | null
  desk: OrderDesk
  actions: RowActions
}

export function OrdersTable(props: Props) {
  const { rows, query, isOld, marketplace, filters, update, sort, onSort, expandedId, desk, actions } = props
  const prefs = useColumnPrefs()
  const scroller = useRef<HTMLDivElement>(null)
  // The same object as long as the columns are the same: rows compare by it.
  const names = visibleColumns(prefs.order, prefs.hidden, marketplace, rows).join()
  const columns = useMemo(() => names.split(',') as ColumnKey[], [names])
  const layout = useMemo(() => tableLayout(columns), [columns])
  const { statuses } = useCrmStatuses(rows.length > 0)
  const hasTexts = !prefs.hidden.has('messengers')

  return (
    <>
      <div className="ord-table-box kx-card">
        <div className="ord-scroll" ref={scroller}>
          <table
            className="kx-table ord-table"
            style={{ '--columns': layout.grid, minWidth: layout.least } as CSSProperties}
          >
            <TableHead
              rows={rows}
              columns={columns}
              prefs={prefs}
              marketplace={marketplace}
              filters={filters}
              update={update}
              sort={sort}
              onSort={onSort}
              desk={desk}
            />
            <TableBody
              rows={rows}
              query={query}
              isOld={isOld}
              columns={columns}
              expandedId={expandedId}
              statuses={statuses}
              hasTexts={hasTexts}
              desk={desk}
              actions={actions}
            />
            {rows.length > 0 && <TableFoot rows={rows} columns={columns} pageSize={filters.pageSize} update={update} />}
          </table>
        </div>
      </div>
      <StickyHScroll scroller={scroller} />
    </>
  )
}

interface BodyProps extends Pick<Props, 'rows' | 'query' | 'isOld' | 'expandedId' | 'desk' | 'actions'> {
  columns: readonly ColumnKey[]
  statuses: readonly CrmStatusRecord[]
  hasTexts: boolean
}

/** Apart from the head, so that typing a filter leaves the rows alone. */
const TableBody = memo(function TableBody(props: BodyProps) {
  const { rows, query, isOld, columns, expandedId, statuses, hasTexts, desk, actions } = props
  const texts = useViberTexts(hasTexts ? rows.map(textKey) : []).data?.items
  const hasShopName = getActiveShopId() === ''
  const isLate = useIsSlow(isOld)
  const count = useGrowingCount(rows.length, query)
  return (
    <>
      <tbody aria-busy={isOld} data-late={isLate || undefined} onClickCapture={isOld ? refuse : undefined}>
        {rows.slice(0, count).map((order) => (
          <OrderTableRow
            key={`${order.shop_id}|${order.marketplace}|${order.id}`}
            order={order}
            columns={columns}
            isOpen={order.id === expandedId}
            hasShopName={hasShopName}
            crmStatus={order.crm_status_id ? statuses.find(({ id }) => id === order.crm_status_id) : undefined}
            texts={texts?.[textKey(order)]}
            desk={desk}
            actions={actions}
          />
        ))}
      </tbody>
      {count < rows.length && <tbody aria-hidden="true" style={{ height: (rows.length - count) * ROW_HEIGHT }} />}
    </>
  )
})

/** Marking them as inert would restyle every one of their cells at each key press of a search. */
export function refuse(event: SyntheticEvent) {
  event.preventDefault()
  event.stopPropagation()
}

const textKey = ({ marketplace, id }: OrderRecord) => `${marketplace}:${id}`
