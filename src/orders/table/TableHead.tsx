import { ArrowDown, ArrowUp, ListFilter } from 'lucide-react'
import { type CSSProperties, type DragEvent, useState } from 'react'
import { getChannels } from '@/core/chosenChannels'
import { CHANNELS } from '@/core/vocab/channels'
import { statusFilterOptions } from '@/core/vocab/orderStatuses'
import { KXCheck } from '@/ui_kit/KXCheck'
import type { OrderDesk } from '../desk'
import { FilterSelect, type Options } from '../list/FilterSelect'
import {
  type ColumnFilterKey,
  changed,
  hasStatusTab,
  type OrderFilters,
  type OrderSort,
  PACKED_CHOICES,
  type PackedFilter,
  setColumnFilter,
  statusTabLabel,
} from '../list/filters'
import { useLiveSet } from '../list/selection'
import type { UpdateFilters } from '../list/useOrdersState'
import type { OrderRecord } from '../order'
import { ColumnChooser } from './ColumnChooser'
import type { useColumnPrefs } from './columnPrefs'
import { COLUMN, type ColumnKey, chooserColumns } from './columns'
import { DateRangeColumnFilter } from './DateRangeColumnFilter'

interface Props {
  rows: readonly OrderRecord[]
  /** They belong to the filters or the page before these. */
  isOld: boolean
  columns: readonly ColumnKey[]
  prefs: ReturnType<typeof useColumnPrefs>
  marketplace: string
  filters: OrderFilters
  update: UpdateFilters
  sort: OrderSort
  onSort: (key: string) => void
  desk: OrderDesk
  tracks: CSSProperties
}

export function TableHead({
  tracks,
  rows,
  isOld,
  columns,
  prefs,
  marketplace,
  filters,
  update,
  sort,
  onSort,
  desk,
}: Props) {
  const drag = useColumnDrag(prefs.move)
  const isFiltered =
    filters.packed !== 'all' ||
    Object.values(filters.columns).some(Boolean) ||
    !hasStatusTab(marketplace, filters.status)
  function toggleColumn(key: ColumnKey) {
    prefs.toggle(key)
    // Orders would stay away with nothing on the screen that says so.
    const filter = OWN_FILTERS[key]
    if (filter && filters.columns[filter]) update((now) => setColumnFilter(now, filter, ''))
  }
  return (
    <thead style={tracks}>
      <tr>
        <th>{rows.length > 0 && <SelectPage rows={rows} isOld={isOld} desk={desk} />}</th>
        <th className="ord-no-head">
          №
          <button
            type="button"
            className="ord-head-button"
            title="Фільтри в колонках"
            aria-label="Фільтри в колонках"
            aria-pressed={prefs.hasFilterRow}
            data-on={prefs.hasFilterRow || isFiltered || undefined}
            onClick={prefs.toggleFilterRow}
          >
            <ListFilter size={13} />
          </button>
          <ColumnChooser
            columns={chooserColumns(prefs.order, marketplace)}
            hidden={prefs.hidden}
            onToggle={toggleColumn}
            onReset={prefs.isDefaultOrder ? undefined : prefs.resetOrder}
          />
        </th>
        {columns.map((key) => {
          const { header, sortBy, align, hint } = COLUMN[key]
          const direction = sortBy && sort.key === sortBy ? sort.direction : undefined
          return (
            <th
              key={key}
              draggable
              className={`c-${key}`}
              data-align={align}
              aria-sort={direction && (direction === 'asc' ? 'ascending' : 'descending')}
              title={hint ?? 'Перетягніть, щоб поміняти колонки місцями'}
              // A press of the button inside comes here as well.
              onClick={sortBy ? () => onSort(sortBy) : undefined}
              {...drag.handlers(key)}
              data-dragged={drag.isDragged(key) || undefined}
              data-drop={drag.dropSide(key, columns)}
            >
              {sortBy ? (
                <button type="button" className="ord-sort" title="Сортує лише цю сторінку">
                  {header}
                  {direction === 'asc' && <ArrowUp size={11} aria-hidden="true" />}
                  {direction === 'desc' && <ArrowDown size={11} aria-hidden="true" />}
                </button>
              ) : (
                header
              )}
            </th>
          )
        })}
      </tr>
      {prefs.hasFilterRow && (
        <tr className="ord-filter-row">
          <th aria-label="Вибір" />
          <th aria-label="Номер" />
          {columns.map((key) => (
            <th key={key}>
              <ColumnFilter column={key} marketplace={marketplace} filters={filters} update={update} />
            </th>
          ))}
        </tr>
      )}
    </thead>
  )
}

/** Of columns that can be hidden: what only the filter row of the table changes. */
const OWN_FILTERS: Partial<Record<ColumnKey, ColumnFilterKey>> = { mkt: 'market', payment: 'payment' }

function SelectPage({ rows, isOld, desk }: Pick<Props, 'rows' | 'isOld' | 'desk'>) {
  const selected = useLiveSet(desk.selected)
  const ids = rows.map(({ id }) => id)
  const areAll = ids.every((id) => selected.has(id))
  return (
    <KXCheck
      checked={areAll}
      disabled={isOld}
      onChange={() => (areAll ? desk.selected.remove(...ids) : desk.selected.add(...ids))}
      title={areAll ? 'Зняти вибір з усіх на сторінці' : 'Обрати всі замовлення на сторінці'}
    />
  )
}

const PAYMENTS: Options = [
  ['', 'Усі'],
  ['cod', 'Післяплата'],
  ['online', 'Онлайн'],
  ['invoice', 'На рахунок'],
]
const WAYBILLS: Options = [
  ['', 'Усі'],
  ['yes', 'З ТТН'],
  ['no', 'Без ТТН'],
]

function statusOptions(marketplace: string, status: string): Options {
  const known = statusFilterOptions(marketplace)
  const isKnown = status === 'all' || known.some(([value]) => value === status)
  return [['', 'Усі'], ...known, ...(isKnown ? [] : [[status, statusTabLabel(status)] as const])]
}

interface FilterProps extends Pick<Props, 'marketplace' | 'filters' | 'update'> {
  column: ColumnKey
}
function ColumnFilter({ column, marketplace, filters, update }: FilterProps) {
  const select = (label: string, key: ColumnFilterKey, options: Options) => (
    <FilterSelect
      className="ord-column-filter"
      label={label}
      value={filters.columns[key] ?? ''}
      options={options}
      onChange={(value) => update((now) => setColumnFilter(now, key, value))}
    />
  )
  switch (column) {
    case 'mkt':
      return marketplace === 'all'
        ? select('Фільтр за майданчиком', 'market', [
            ['', 'Усі'],
            ...getChannels().map((key) => [key, CHANNELS[key].label] as const),
          ])
        : null
    case 'payment':
      return select('Фільтр за оплатою', 'payment', PAYMENTS)
    case 'ttn':
      return select('Фільтр за ТТН', 'ttn', WAYBILLS)
    case 'date':
      return (
        <DateRangeColumnFilter
          value={filters.columns.date ?? ''}
          onChange={(value) => update((now) => setColumnFilter(now, 'date', value))}
        />
      )
    case 'packed':
      return (
        <FilterSelect
          className="ord-column-filter ord-slim-filter"
          label="Фільтр «Запаковано»"
          value={filters.packed}
          options={PACKED_CHOICES}
          onChange={(value) => update((now) => changed(now, { packed: value as PackedFilter }))}
        />
      )
    case 'status':
      return (
        <FilterSelect
          className="ord-column-filter"
          label="Фільтр за статусом"
          value={filters.status === 'all' ? '' : filters.status}
          options={statusOptions(marketplace, filters.status)}
          onChange={(value) => update((now) => setColumnFilter(now, 'status', value))}
        />
      )
  }
  return null
}

/** Headers change places by dragging; a drag from elsewhere is none of theirs. */
function useColumnDrag(onMove: (dragged: ColumnKey, target: ColumnKey) => void) {
  const [dragged, setDragged] = useState<ColumnKey | null>(null)
  const [target, setTarget] = useState<ColumnKey | null>(null)
  const end = () => {
    setDragged(null)
    setTarget(null)
  }
  return {
    isDragged: (key: ColumnKey) => key === dragged,
    /** The edge at which the dragged column will land. */
    dropSide: (key: ColumnKey, columns: readonly ColumnKey[]) => {
      if (!dragged || key !== target || key === dragged) return undefined
      return columns.indexOf(dragged) < columns.indexOf(key) ? 'right' : 'left'
    },
    handlers: (key: ColumnKey) => ({
      onDragStart: (event: DragEvent<HTMLElement>) => {
        event.dataTransfer.effectAllowed = 'move'
        event.dataTransfer.setData('text/plain', key)
        setColumnDragImage(event, COLUMN[key].title)
        setDragged(key)
      },
      onDragOver: (event: DragEvent) => {
        if (!dragged) return
        event.preventDefault()
        event.dataTransfer.dropEffect = 'move'
        if (target !== key) setTarget(key)
      },
      onDrop: (event: DragEvent) => {
        if (!dragged) return
        event.preventDefault()
        onMove(dragged, key)
        end()
      },
      onDragEnd: end,
    }),
  }
}

function setColumnDragImage(event: DragEvent, title: string) {
  const label = document.createElement('div')
  label.className = 'ord-drag-label'
  label.textContent = title
  document.body.append(label)
  event.dataTransfer.setDragImage(label, label.offsetWidth / 2, label.offsetHeight / 2)
  setTimeout(() => label.remove()) // the browser takes its picture after this event
}
