import { type CSSProperties, memo, useCallback, useMemo, useRef, useState } from 'react'
import { ApiError, errorText, isOffline } from '@/core/api'
import { useCurrency } from '@/core/currency'
import { KANBAN_COLUMNS, type KanbanColumn, type KanbanColumnKey, kanbanColumnOf } from '@/core/orderStatuses'
import { canDo } from '@/core/rights'
import { type OrderRecord, orderKey } from '../order'
import { saveOrderStatus } from '../orderData'
import type { OrderKanbanBoardProps } from '../screenParts'
import { moveOf, openColumns } from './kanbanMove'
import { type CardProps, OrderKanbanCard } from './OrderKanbanCard'
import './kanban.css'

const MOST_TEXT = 200
const NO_COLUMNS: readonly KanbanColumnKey[] = []

/** The page's orders by status; taking a card elsewhere changes the status at the marketplace. */
export default function OrderKanbanBoard({ rows, refresh, isMobile }: OrderKanbanBoardProps) {
  const [running, setRunning] = useState(0)
  /** The order under the pointer's hand. Kept outside of rendering: nothing else changes while a card is carried. */
  const carried = useRef<number | null>(null)
  const latest = useRef({ rows, refresh })
  latest.current = { rows, refresh }
  const groups = useSteadyGroups(rows)
  const targets = useMemo(() => (canDo('order_status') ? openColumns(canDo('order_cancel')) : NO_COLUMNS), [])

  const move = useCallback(async (order: OrderRecord, column: KanbanColumnKey) => {
    setRunning((count) => count + 1)
    try {
      const change = await moveOf(order, column)
      if (!change) return
      await saveOrderStatus(order.id, change)
      // The card moves when the server's new list is here.
      await latest.current.refresh()
    } catch (problem) {
      const text = (problem instanceof ApiError && problem.text) || errorText(problem)
      window.alert(isOffline(problem) ? `Помилка: ${text}` : `Не вдалось змінити статус: ${text.slice(0, MOST_TEXT)}`)
    } finally {
      setRunning((count) => count - 1)
    }
  }, [])
  const drop = useCallback(
    (id: string, column: KanbanColumnKey) => {
      const order = latest.current.rows.find((row) => String(row.id) === id)
      // After the drag has ended: a question would hold it.
      if (order && kanbanColumnOf(order) !== column) setTimeout(() => move(order, column))
    },
    [move],
  )

  return (
    <div className="ord-board">
      {KANBAN_COLUMNS.map((column) => (
        <Column
          key={column.key}
          column={column}
          orders={groups[column.key]}
          carried={carried}
          onDrop={targets.includes(column.key) ? drop : undefined}
          onMove={move}
          targets={targets}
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
      const now = rows.filter((order) => kanbanColumnOf(order) === key)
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
  /** None where this person may not take orders. */
  onDrop?: (id: string, column: KanbanColumnKey) => void
  isMobile: boolean
}
const Column = memo(function Column({ column, orders, onDrop, isMobile, ...card }: ColumnProps) {
  const { fmt, unit } = useCurrency()
  const [isOver, setOver] = useState(false)
  const sum = orders.reduce((total, { amount_total }) => total + (Number(amount_total) || 0), 0)
  return (
    <section
      className="ord-board-column"
      aria-label={column.label}
      data-over={isOver || undefined}
      style={{ '--column': column.colour } as CSSProperties}
      onDragOver={(event) => {
        if (!onDrop || card.carried.current === null) return
        event.preventDefault()
        event.dataTransfer.dropEffect = 'move'
        setOver(true)
      }}
      onDragLeave={(event) => {
        if (!event.currentTarget.contains(event.relatedTarget as Node | null)) setOver(false)
      }}
      onDrop={(event) => {
        event.preventDefault()
        setOver(false)
        onDrop?.(event.dataTransfer.getData('text/plain'), column.key)
      }}
    >
      <header>
        <i className="ord-board-dot" />
        <h3>{column.label}</h3>
        <span>· {orders.length}</span>
        {sum > 0 && (
          <b>
            {fmt(sum)} {unit}
          </b>
        )}
      </header>
      {orders.length === 0 && <p>порожньо</p>}
      {orders.map((order) => (
        <OrderKanbanCard key={orderKey(order)} {...card} order={order} canDrag={!isMobile && card.targets.length > 0} />
      ))}
    </section>
  )
})
