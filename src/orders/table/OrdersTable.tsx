import {
  type CSSProperties,
  memo,
  type RefObject,
  type SyntheticEvent,
  useCallback,
  useEffect,
  useRef,
  useState,
} from 'react'
import { getActiveShopId } from '@/core/api'
import { useIsSlow } from '@/core/useIsSlow'
import type { OrderDesk } from '../desk'
import type { OrderFilters, OrderSort } from '../list/filters'
import type { UpdateFilters } from '../list/useOrdersState'
import { type CrmStatusRecord, type OrderRecord, orderKey } from '../order'
import { useCrmStatuses, useViberTexts } from '../orderData'
import { useColumnPrefs } from './columnPrefs'
import { type ColumnKey, tableLayout, visibleColumns } from './columns'
import { OrderTableRow, type RowActions } from './OrderTableRow'
import { StickyHScroll } from './StickyHScroll'
import { TableFoot } from './TableFoot'
import { TableHead } from './TableHead'
import { GROUP, ROW_HEIGHT, useDrawnGroups } from './useDrawnGroups'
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
              scroller={scroller}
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
  scroller: RefObject<HTMLElement | null>
  columns: readonly ColumnKey[]
  tracks: CSSProperties
  statuses: readonly CrmStatusRecord[]
  hasTexts: boolean
}

/**
 * The rows, and for a moment those of the list before, out of sight: they go a few at a time, for taking two hundred away
 * at once would hold up the next key press of a search.
 */
function TableBodies(props: BodyProps) {
  const last = useRef(props)
  const [list, setList] = useState({ query: props.query, number: 0 })
  const [leaving, setLeaving] = useState<readonly { number: number; body: BodyProps }[]>([])
  if (props.query !== list.query) {
    const { number } = list
    const body = last.current
    setLeaving((before) => [...before, { number, body }])
    setList({ query: props.query, number: number + 1 })
  }
  useEffect(() => {
    last.current = props
  })
  const forget = useCallback(
    (gone: number) => setLeaving((before) => before.filter(({ number }) => number !== gone)),
    [],
  )
  return [...leaving, { number: list.number, body: props }].map(({ number, body }) => (
    <TableBody key={number} {...body} number={number} onGone={number === list.number ? undefined : forget} />
  ))
}

interface OneBodyProps extends BodyProps {
  number: number
  /** Given to a list that leaves. */
  onGone?: (number: number) => void
}
/** Apart from the head, so that typing a filter leaves the rows alone. */
const TableBody = memo(function TableBody(props: OneBodyProps) {
  const {
    number,
    onGone,
    scroller,
    rows,
    query,
    isOld,
    columns,
    tracks,
    expandedId,
    statuses,
    hasTexts,
    desk,
    actions,
  } = props
  const texts = useViberTexts(hasTexts ? rows.map(textKey) : []).data?.items
  const hasShopName = getActiveShopId() === ''
  const isLate = useIsSlow(isOld)
  const drawn = useDrawnGroups(scroller, rows.length, query, onGone !== undefined)
  const isGone = onGone && drawn.size === 0
  useEffect(() => {
    if (isGone) onGone?.(number)
  }, [isGone, onGone, number])
  const groups = Array.from({ length: Math.ceil(rows.length / GROUP) }, (_, index) => index)
  return (
    <tbody
      aria-hidden={onGone && true}
      data-leaving={onGone && true}
      aria-busy={isOld}
      data-late={isLate || undefined}
      style={tracks}
      onClickCapture={isOld ? refuse : undefined}
    >
      {groups.flatMap((group) => {
        const orders = rows.slice(group * GROUP, (group + 1) * GROUP)
        // Exactly as high: the browser paints every row again when the table's size changes.
        if (!drawn.has(group)) {
          if (onGone) return null
          const gridTemplateRows = `repeat(${orders.length}, ${ROW_HEIGHT}px)`
          return <tr key={group} className="ord-undrawn" aria-hidden style={{ gridTemplateRows }} />
        }
        return orders.map((order) => (
          <OrderTableRow
            key={orderKey(order)}
            order={order}
            columns={columns}
            isOpen={order.id === expandedId}
            hasShopName={hasShopName}
            crmStatus={order.crm_status_id ? statuses.find(({ id }) => id === order.crm_status_id) : undefined}
            texts={texts?.[textKey(order)]}
            desk={desk}
            actions={actions}
          />
        ))
      })}
    </tbody>
  )
})

/** Marking them as inert would restyle every one of their cells at each key press of a search. */
export function refuse(event: SyntheticEvent) {
  event.preventDefault()
  event.stopPropagation()
}

const textKey = ({ marketplace, id }: OrderRecord) => `${marketplace}:${id}`
