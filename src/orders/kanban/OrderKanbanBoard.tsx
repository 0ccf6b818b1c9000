import { type CSSProperties, memo, useCallback, useMemo, useRef, useState } from 'react'
import { isOffline } from '@/core/api/failures'
import { spokenText } from '@/core/api/pageWords'
import { chooseLast } from '@/core/api/useChoices'
import { useCurrency } from '@/core/currency'
import { orderNoLabel } from '@/core/format'
import { canDo } from '@/core/rights'
import { isCanceledStatus, KANBAN_COLUMNS, type KanbanColumn, type KanbanColumnKey } from '@/core/vocab/orderStatuses'
import { useColumnDrag } from '@/ui_kit/useColumnDrag'
import { type OrderRecord, orderKey } from '../order'
import { refreshWithOrders } from '../orderListData'
import { saveOrderStatus } from '../orderWrites'
import type { OrderKanbanBoardProps } from '../screenParts'
import { unseenCancelCheck } from '../unseenCancel'
import { columnOf, mayMove, moveOf, notAllowedText, openColumns } from './kanbanMove'
import { type CardProps, OrderKanbanCard } from './OrderKanbanCard'
import './kanban.css'

const MOST_TEXT = 200
const NO_COLUMNS: readonly KanbanColumnKey[] = []

/** Rows cancelled from here: a second move may follow before the list tells of the first. */
const canceledHere = new WeakSet<OrderRecord>()

/** It may come when other cards have been moved since. */
function tellFailure(order: OrderRecord, problem: unknown) {
  const text = spokenText(problem)
  const said = isOffline(problem) ? `Помилка: ${text}` : `Не вдалось змінити статус: ${text.slice(0, MOST_TEXT)}`
  window.alert(`${said}\n\nЗамовлення ${orderNoLabel(order)}`)
}

/** The page's orders by status; taking a card elsewhere changes the status at the marketplace. */
export default function OrderKanbanBoard({ list, seesTurnover, isMobile }: OrderKanbanBoardProps) {
  const { served: rows, total } = list
  const [running, setRunning] = useState(0)
  const groups = useSteadyGroups(rows)
  const targets = useMemo(() => (canDo('order_status') ? openColumns(canDo('order_cancel')) : NO_COLUMNS), [])

  const move = useCallback(async (order: OrderRecord, column: KanbanColumnKey) => {
    const changeOf = await moveOf(order, column)
    if (!changeOf) return
    setRunning((count) => count + 1)
    // One after another: the marketplace may take long over the first of two moves, and the last one counts.
    const save = async () => {
      const change = await changeOf()
      const check = async () => canceledHere.has(order) || unseenCancelCheck([order])(change.status)
      let listing: Promise<unknown> | undefined
      await saveOrderStatus(order.id, change, check, () => (listing = refreshWithOrders()))
      if (isCanceledStatus(change.status)) canceledHere.add(order)
      // The card moves when the server's new list is here.
      await listing
    }
    await chooseLast(`board:${orderKey(order)}`, column, save, (problem) => tellFailure(order, problem))
    setRunning((count) => count - 1)
  }, [])
  const drag = useColumnDrag((id: number, column: KanbanColumnKey) => {
    const order = rows.find((row) => row.id === id)
    if (!order || columnOf(order) === column) return
    if (mayMove(order, column)) void move(order, column)
    else window.alert(notAllowedText(order, column))
  })

  return (
    <div className="ord-board">
      {total > rows.length && (
        <p className="kx-hint">
          На дошці лише ця сторінка: {rows.length} з {total} замовлень.
        </p>
      )}
      {KANBAN_COLUMNS.map((column) => (
        <Column
          key={column.key}
          column={column}
          orders={groups[column.key]}
          drag={drag}
          onMove={move}
          targets={targets}
          seesTurnover={seesTurnover}
          isMobile={isMobile}
        />
      ))}
      {running > 0 && (
        <div className="ord-board-busy" role="status">
          Зберігаю…
        </div>
      )}
    </div>
  )
}

type Groups = Record<KanbanColumnKey, readonly OrderRecord[]>
/** A column whose orders did not change keeps its list, and is not drawn again. */
function useSteadyGroups(rows: readonly OrderRecord[]): Groups {
  const last = useRef<Partial<Groups>>({})
  return useMemo(() => {
    const groups: Groups = { pending: [], processing: [], shipped: [], delivered: [], canceled: [] }
    for (const { key } of KANBAN_COLUMNS) {
      const now = rows.filter((order) => columnOf(order) === key)
      const before = last.current[key]
      const isSame = before?.length === now.length && now.every((order, index) => order === before[index])
      groups[key] = before && isSame ? before : now
    }
    last.current = groups
    return groups
  }, [rows])
}

interface ColumnProps extends Omit<CardProps, 'order' | 'canDrag'> {
  column: KanbanColumn
  orders: readonly OrderRecord[]
  seesTurnover: boolean
  isMobile: boolean
}
const Column = memo(function Column({ column, orders, seesTurnover, isMobile, ...card }: ColumnProps) {
  const { fmt, unit } = useCurrency()
  const sum = orders.reduce((total, { amount_total }) => total + (Number(amount_total) || 0), 0)
  return (
    <section
      className="ord-board-column"
      aria-label={column.label}
      style={{ '--column': column.colour } as CSSProperties}
      {...(card.targets.includes(column.key) && card.drag.columnProps(column.key))}
    >
      <header>
        <i className="ord-board-dot" />
        <h3>{column.label}</h3>
        <span>· {orders.length}</span>
        {seesTurnover && sum > 0 && (
          <b>
            {fmt(sum)} {unit}
          </b>
        )}
      </header>
      {orders.length === 0 && <p>порожньо</p>}
      {orders.map((order) => (
        <OrderKanbanCard key={orderKey(order)} {...card} order={order} canDrag={!isMobile} />
      ))}
    </section>
  )
})
