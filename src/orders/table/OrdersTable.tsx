import { type CSSProperties, useRef } from 'react'
import { pluralUk } from '@/core/format'
import { LazyPart } from '@/core/loading/LazyPart'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import type { OrderDesk } from '../desk'
import type { OrderFilters, OrderSort } from '../list/filters'
import type { useOrderPage } from '../list/useOrderPage'
import type { UpdateFilters } from '../list/useOrdersState'
import type { CrmStatusRecord, OrderRecord } from '../order'
import { stickyHScroll } from '../screenParts'
import { useColumnPrefs } from './columnPrefs'
import { type ColumnKey, fittingWindow, roomyWindow, tableLayout, visibleColumns } from './columns'
import type { RowActions } from './OrderTableRow'
import { TableBodies } from './TableBodies'
import { TableFoot } from './TableFoot'
import { TableHead } from './TableHead'
import { firstRows } from './useDrawnRows'
import './OrdersTable.css'

interface Props {
  /** The page's orders, sorted. */
  rows: readonly OrderRecord[]
  /** What they answer. */
  query: string
  /** Orders that have come while somebody works in the table. */
  news: ReturnType<typeof useOrderPage>['news']
  /** They belong to the filters before these: to be seen, not to be used. */
  isOld: boolean
  /** The first rows are on the screen: what they need not wait for can follow. */
  isDrawn: boolean
  statuses: readonly CrmStatusRecord[]
  marketplace: string
  seesTurnover: boolean
  filters: OrderFilters
  update: UpdateFilters
  sort: OrderSort
  onSort: (key: string) => void
  expandedId: number | null
  desk: OrderDesk
  actions: RowActions
}

export function OrdersTable(props: Props) {
  const { rows, news, isDrawn, marketplace, filters, update, sort, onSort, desk } = props
  const prefs = useColumnPrefs()
  const scroller = useRef<HTMLDivElement>(null)
  const { columns, isRoomy, isFitting, tight, tracks } = useLayout(
    visibleColumns(prefs.order, prefs.hidden, marketplace, rows),
  )
  const hasTexts = isDrawn && !prefs.hidden.has('messengers')
  // It waits only out of sight: in the window it would push down what follows.
  const hasFoot = rows.length > 0 && (isDrawn || rows.length <= firstRows())

  return (
    <>
      <div className="ord-table-place" {...news.hand}>
        {news.waiting > 0 && (
          <div className="ord-news">
            <Button kind="primary" onClick={news.showNew}>
              {news.waiting} {pluralUk(news.waiting, 'нове', 'нових', 'нових')} · показати
            </Button>
          </div>
        )}
        <div className="ord-table-box kx-card">
          <div className="ord-scroll" data-fits={isFitting || undefined} ref={scroller}>
            <table className="kx-table ord-table" style={{ minWidth: tight }}>
              <TableHead
                rows={rows}
                isOld={props.isOld}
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
                query={props.query}
                isOld={props.isOld}
                columns={columns}
                isRoomy={isRoomy}
                tracks={tracks}
                expandedId={props.expandedId}
                statuses={props.statuses}
                hasTexts={hasTexts}
                desk={desk}
                actions={props.actions}
              />
              {hasFoot && (
                <TableFoot
                  rows={rows}
                  columns={columns}
                  tracks={tracks}
                  seesTurnover={props.seesTurnover}
                  pageSize={filters.pageSize}
                  update={update}
                />
              )}
            </table>
          </div>
        </div>
      </div>
      {isDrawn && <LazyPart part={stickyHScroll} scroller={scroller} />}
    </>
  )
}

/** The same objects for the same columns: rows compare by them, and a search can take a column away for a while. */
function useLayout(columns: readonly ColumnKey[]) {
  const isRoomy = !useIsMobile(roomyWindow(columns))
  const isFitting = !useIsMobile(fittingWindow(columns) - 1)
  const known = useRef(new Map<string, { columns: readonly ColumnKey[]; tight: number; tracks: CSSProperties }>())
  const names = columns.join() + isRoomy
  let layout = known.current.get(names)
  if (!layout) {
    const { tight, grid } = tableLayout(columns, isRoomy)
    layout = { columns, tight, tracks: { '--columns': grid } as CSSProperties }
    known.current.set(names, layout)
  }
  return { ...layout, isRoomy, isFitting }
}
