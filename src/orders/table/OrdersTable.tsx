import { type CSSProperties, memo, type SyntheticEvent, useRef } from 'react'
import { getActiveShopId, useIsSlow } from '@/core/api'
import type { OrderDesk } from '../desk'
import type { OrderFilters, OrderSort } from '../list/filters'
import type { UpdateFilters } from '../list/useOrdersState'
import type { CrmStatusRecord, OrderRecord, ViberTemplateRecord } from '../order'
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
  const { columns, least, tracks } = useLayout(visibleColumns(prefs.order, prefs.hidden, marketplace, rows))
  const { statuses } = useCrmStatuses(rows.length > 0)
  const hasTexts = !prefs.hidden.has('messengers')

  return (
    <>
      <div className="ord-table-box kx-card">
        <div className="ord-scroll" ref={scroller}>
          <table className="kx-table ord-table" style={{ minWidth: least }}>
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
              tracks={tracks}
            />
            <TableBodies
              rows={rows}
              query={query}
              isOld={isOld}
              columns={columns}
              tracks={tracks}
              expandedId={expandedId}
              statuses={statuses}
              hasTexts={hasTexts}
              desk={desk}
              actions={actions}
            />
            {rows.length > 0 && (
              <TableFoot rows={rows} columns={columns} tracks={tracks} pageSize={filters.pageSize} update={update} />
            )}
          </table>
        </div>
      </div>
      <StickyHScroll scroller={scroller} />
    </>
  )
}

/** The same objects for the same columns: rows compare by them, and a search can take a column away for a while. */
function useLayout(columns: readonly ColumnKey[]) {
  const known = useRef(new Map<string, { columns: readonly ColumnKey[]; least: number; tracks: CSSProperties }>())
  const names = columns.join()
  let layout = known.current.get(names)
  if (!layout) {
    const { least, grid } = tableLayout(columns)
    layout = { columns, least, tracks: { '--columns': grid } as CSSProperties }
    known.current.set(names, layout)
  }
  return layout
}

interface BodyProps extends Pick<Props, 'rows' | 'query' | 'isOld' | 'expandedId' | 'desk' | 'actions'> {
  columns: readonly ColumnKey[]
  tracks: CSSProperties
  statuses: readonly CrmStatusRecord[]
  hasTexts: boolean
}

/**
 * The rows, and while somebody searches the rows from before it too, out of sight: emptying the search shows them again
 * as they were, where drawing two hundred anew would hold up the next key presses and the scrolling.
 */
function TableBodies(props: BodyProps) {
  const isSearching = new URLSearchParams(props.query).has('search')
  const before = useRef<BodyProps | null>(null)
  if (!isSearching) before.current = props
  return (
    <>
      {before.current && <TableBody {...before.current} isAside={isSearching} />}
      {isSearching && <TableBody {...props} />}
    </>
  )
}

/** Apart from the head, so that typing a filter leaves the rows alone. */
const TableBody = memo(function TableBody(props: BodyProps & { isAside?: boolean }) {
  const { query, isOld, expandedId, hasTexts, isAside = false, ...shared } = props
  const { rows } = shared
  const texts = useViberTexts(hasTexts && !isAside ? rows.map(textKey) : []).data?.items
  const hasShopName = getActiveShopId() === ''
  const isLate = useIsSlow(isOld)
  const count = useGrowingCount(rows.length, query, isAside)
  const openAt = rows.findIndex(({ id }) => id === expandedId)
  const groups = Array.from({ length: Math.ceil(rows.length / GROUP) }, (_, index) => index * GROUP)
  return groups.map((from) => (
    <RowGroup
      key={from}
      {...shared}
      from={from}
      to={Math.max(from, Math.min(from + GROUP, count))}
      openAt={openAt >= from && openAt < from + GROUP ? openAt : -1}
      texts={texts}
      hasShopName={hasShopName}
      isOld={isOld}
      isLate={isLate}
      isAside={isAside}
    />
  ))
})

/**
 * Rows stand in groups of one size, each there before its rows are: the browser paints a group again only when something
 * in it has changed, and the whole table whenever its size does.
 */
const GROUP = 10

interface GroupProps
  extends Pick<BodyProps, 'rows' | 'columns' | 'tracks' | 'statuses' | 'isOld' | 'desk' | 'actions'> {
  from: number
  to: number
  openAt: number
  texts?: Record<string, ViberTemplateRecord[]>
  hasShopName: boolean
  isLate: boolean
  isAside: boolean
}
const RowGroup = memo(function RowGroup(props: GroupProps) {
  const { rows, from, to, openAt, tracks, statuses, texts, isOld, isLate, isAside, ...shared } = props
  return (
    <tbody
      aria-busy={isOld}
      data-late={isLate || undefined}
      data-aside={isAside || undefined}
      style={{ ...tracks, height: isAside ? 0 : Math.min(GROUP, rows.length - from) * ROW_HEIGHT }}
      onClickCapture={isOld ? refuse : undefined}
    >
      {rows.slice(from, to).map((order, index) => (
        <OrderTableRow
          key={`${order.shop_id}|${order.marketplace}|${order.id}`}
          order={order}
          isOpen={from + index === openAt}
          crmStatus={order.crm_status_id ? statuses.find(({ id }) => id === order.crm_status_id) : undefined}
          texts={texts?.[textKey(order)]}
          {...shared}
        />
      ))}
    </tbody>
  )
})

/** Marking them as inert would restyle every one of their cells at each key press of a search. */
export function refuse(event: SyntheticEvent) {
  event.preventDefault()
  event.stopPropagation()
}

const textKey = ({ marketplace, id }: OrderRecord) => `${marketplace}:${id}`
