import { ArrowDown, ArrowUp } from 'lucide-react'
import { Fragment, type KeyboardEvent, type MouseEvent, memo, type ReactNode, useState } from 'react'
import { useIsMobile } from '@/core/useIsMobile'
import { KXCheck } from './KXCheck'
import { Paging, pageCount } from './Paging'
import { nextSort, type Sort, type SortValue, sortedBy } from './sorting'
import type { Selection } from './useSelection'
import { useStillRows } from './useStillRows'
import './DataTable.css'

export interface Column<Row> {
  key: string
  title: ReactNode
  /** Explains the title on hover. */
  hint?: string
  cell: (row: Row) => ReactNode
  /** Figures stand right; their first sorting is from the largest. */
  align?: 'right' | 'center'
  width?: number | string
  /** The table sorts by this itself. */
  sortBy?: (row: Row) => SortValue
  /** Whoever hears `onSort` sorts by it: the server, most often. */
  isSortable?: boolean
  /** Its cell in the row of totals. */
  foot?: ReactNode
  /** Left out on a phone. */
  isWideOnly?: boolean
}

interface Props<Row, Key> {
  /** Name for screen readers. */
  label: string
  columns: readonly (Column<Row> | false)[]
  rows: readonly Row[]
  rowKey: (row: Row) => Key
  /** With `onSort`, the owner keeps the sorting; without, the table does. */
  sort?: Sort | null
  onSort?: (sort: Sort) => void
  selection?: Selection<Key>
  /** Names a row's tick box. */
  rowLabel?: (row: Row) => string
  onOpen?: (row: Row) => void
  rowClassName?: (row: Row) => string | undefined
  /** Stands under its row, across all columns. */
  rowDetail?: (row: Row) => ReactNode
  /** All that a row shows beside its record. Where it is given, a row is drawn anew only when one of the two changes. */
  rowState?: (row: Row) => string | number | boolean
  /** Cuts the rows into pages. Where the server does, put a `Paging` after the table. */
  pageSize?: number
  /** The rows are those of the last filter: visible, but inert. */
  isStale?: boolean
  /** Below this width it scrolls sideways. */
  minWidth?: number
  className?: string
}

/** A plain table on a card. */
export function DataTable<Row, Key extends string | number>(props: Props<Row, Key>) {
  const { label, rows, rowKey, selection, rowLabel, onOpen, rowClassName, pageSize, isStale, minWidth } = props
  const isPhone = useIsMobile()
  const [ownSort, setOwnSort] = useState<Sort>()
  const [paged, setPaged] = useState({ page: 1, total: rows.length })
  // A list that shrinks by more than a row was filtered anew, and is read from its start.
  if (paged.total !== rows.length)
    setPaged({ page: paged.total - rows.length > 1 ? 1 : paged.page, total: rows.length })

  const offered = props.columns.filter((column) => column !== false)
  const columns = offered.filter((column) => !(isPhone && column.isWideOnly))
  const sort = props.onSort ? props.sort : ownSort
  const sortBy = offered.find(({ key }) => key === sort?.key)?.sortBy
  const sorted = sort && sortBy ? sortedBy(rows, sortBy, sort.direction) : rows
  const page = pageSize ? Math.min(paged.page, pageCount(rows.length, pageSize)) : 1
  const shown = pageSize ? sorted.slice((page - 1) * pageSize, page * pageSize) : sorted
  const still = useStillRows(rows)
  const turnTo = (next: number) => setPaged({ page: next, total: rows.length })

  function handleSort({ key, align }: Column<Row>) {
    const change = props.onSort ?? setOwnSort
    change(nextSort(sort, key, align === 'right' ? 'desc' : 'asc'))
    turnTo(1)
  }

  function drawRow(row: Row) {
    const key = rowKey(row)
    const detail = props.rowDetail?.(row)
    return (
      <Fragment key={key}>
        <tr
          className={`row ${rowClassName?.(row) ?? ''}`}
          data-selected={selection?.has(key) || undefined}
          data-detailed={Boolean(detail) || undefined}
          {...(onOpen && opening(() => onOpen(row)))}
        >
          {selection && (
            <td className="kx-data-tick">
              <KXCheck
                checked={selection.has(key)}
                ariaLabel={`Обрати ${rowLabel?.(row) ?? 'рядок'}`}
                onChange={() => selection.toggle(key)}
              />
            </td>
          )}
          {columns.map(({ key: name, align, cell }) => (
            <td key={name} data-align={align}>
              {cell(row)}
            </td>
          ))}
        </tr>
        {detail && (
          <tr className="kx-data-detail">
            <td colSpan={columns.length + (selection ? 1 : 0)}>{detail}</td>
          </tr>
        )}
      </Fragment>
    )
  }

  return (
    <div className={`kx-data-place ${props.className ?? ''}`}>
      <div className="kx-card kx-data">
        <table className="kx-table" aria-label={label} aria-busy={isStale} style={{ minWidth }}>
          <thead>
            <tr>
              {selection && (
                <th className="kx-data-tick">
                  <TickAll keys={shown.map(rowKey)} selection={selection} disabled={isStale} />
                </th>
              )}
              {columns.map((column) => (
                <Head key={column.key} column={column} sort={sort} onSort={() => handleSort(column)} />
              ))}
            </tr>
          </thead>
          <tbody inert={isStale} {...still}>
            {shown.map((row) =>
              props.rowState ? (
                <KeptRow key={rowKey(row)} drawnFor={[row, props.rowState(row), isPhone]} draw={() => drawRow(row)} />
              ) : (
                drawRow(row)
              ),
            )}
          </tbody>
          {columns.some(({ foot }) => foot !== undefined) && (
            <tfoot>
              <tr>
                {selection && <td />}
                {columns.map(({ key, align, foot }) => (
                  <td key={key} data-align={align}>
                    {foot}
                  </td>
                ))}
              </tr>
            </tfoot>
          )}
        </table>
      </div>
      {pageSize && <Paging page={page} total={rows.length} pageSize={pageSize} onPage={turnTo} />}
    </div>
  )
}

const KeptRow = memo(
  ({ draw }: { drawnFor: readonly unknown[]; draw: () => ReactNode }) => draw(),
  (before, now) => before.drawnFor.every((value, position) => value === now.drawnFor[position]),
)

const OWN_BUSINESS = 'a, button, input, select, textarea, label, .kx-data-tick'

/** A row opens by a press or Enter, unless that was meant for a control in it or ends a selection of text. */
const opening = (open: () => void) => ({
  tabIndex: 0,
  onClick({ target, currentTarget }: MouseEvent) {
    // Presses in a dialog that a cell has opened come here too, through its portal.
    const isOnRow = target instanceof Element && currentTarget.contains(target) && !target.closest(OWN_BUSINESS)
    if (isOnRow && !getSelection()?.toString()) open()
  },
  onKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Enter' || event.target !== event.currentTarget) return
    event.preventDefault()
    open()
  },
})

interface HeadProps<Row> {
  column: Column<Row>
  sort: Sort | null | undefined
  onSort: () => void
}
function Head<Row>({ column, sort, onSort }: HeadProps<Row>) {
  const { key, title, hint, align, width, sortBy, isSortable } = column
  const direction = sort?.key === key ? sort.direction : undefined
  const Arrow = direction === 'asc' ? ArrowUp : ArrowDown
  return (
    <th scope="col" title={hint} data-align={align} style={{ width }} aria-sort={direction && `${direction}ending`}>
      {sortBy || isSortable ? (
        <button type="button" className="kx-data-sort" onClick={onSort}>
          {title}
          {direction && <Arrow size={11} strokeWidth={2.4} aria-hidden="true" />}
        </button>
      ) : (
        title
      )}
    </th>
  )
}

/** Ticks or unticks the page; what is ticked on other pages stays. */
function TickAll<Key>({ keys, selection, disabled }: { keys: Key[]; selection: Selection<Key>; disabled?: boolean }) {
  const others = [...selection.selected].filter((key) => !keys.includes(key))
  return (
    <KXCheck
      checked={keys.length > 0 && keys.every(selection.has)}
      ariaLabel="Обрати всі на сторінці"
      disabled={disabled}
      onChange={(isTicked) => selection.set(isTicked ? [...others, ...keys] : others)}
    />
  )
}
