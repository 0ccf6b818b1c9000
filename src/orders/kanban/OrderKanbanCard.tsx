import { Ellipsis } from 'lucide-react'
import { type CSSProperties, memo, useRef, useState } from 'react'
import { useCurrency } from '@/core/currency'
import { channelLabel } from '@/core/vocab/channels'
import { KANBAN_COLUMNS, type KanbanColumn, type KanbanColumnKey } from '@/core/vocab/orderStatuses'
import { Popover } from '@/ui_kit/Popover'
import type { ColumnDrag } from '@/ui_kit/useColumnDrag'
import { ItemThumbs } from '../OrderBadges'
import { buyerName, type OrderRecord } from '../order'
import { mayMove } from './kanbanMove'

export interface CardProps {
  order: OrderRecord
  canDrag: boolean
  drag: ColumnDrag<number, KanbanColumnKey>
  /** Columns into which this person may take orders. */
  targets: readonly KanbanColumnKey[]
  onMove: (order: OrderRecord, column: KanbanColumnKey) => void
}

export const OrderKanbanCard = memo(function OrderKanbanCard(props: CardProps) {
  const { order, canDrag, drag, targets, onMove } = props
  const { fmt, unit } = useCurrency()
  const columns = KANBAN_COLUMNS.filter(({ key }) => targets.includes(key) && mayMove(order, key))
  return (
    <article className="ord-board-card" {...(canDrag && columns.length > 0 && drag.cardProps(order.id))}>
      <span className="oc-stack">
        <ItemThumbs images={order.preview_images} count={order.items_count} size={36} />
      </span>
      <div className="ord-board-who">
        <div>
          <span className="ord-board-market" data-rozetka={order.marketplace === 'rozetka' || undefined}>
            {channelLabel(order.marketplace)}
          </span>
          <span className="kx-mono">#{order.order_id || order.id}</span>
        </div>
        <span title={buyerName(order)}>{buyerName(order)}</span>
      </div>
      {columns.length > 0 && <MoveMenu order={order} columns={columns} onMove={onMove} />}
      <footer>
        <b>
          {fmt(order.amount_total || 0)} {unit}
        </b>
        {order.ttn && <span title={order.ttn}>ТТН {order.ttn}</span>}
      </footer>
    </article>
  )
})

interface MenuProps extends Pick<CardProps, 'order' | 'onMove'> {
  columns: readonly KanbanColumn[]
}
function MoveMenu({ order, columns, onMove }: MenuProps) {
  const button = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <button
        ref={button}
        type="button"
        className="ord-board-more"
        title="Дії"
        aria-label={`Дії: #${order.order_id || order.id}`}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={(event) => {
          event.stopPropagation()
          setOpen(!isOpen)
        }}
      >
        <Ellipsis size={16} aria-hidden="true" />
      </button>
      {isOpen && (
        <Popover
          anchor={button}
          align="end"
          gap={2}
          role="menu"
          label="Перевести у"
          className="kx-menu lg-card ord-board-menu"
          onClose={() => setOpen(false)}
        >
          <div onPointerLeave={(event) => event.pointerType === 'mouse' && setOpen(false)}>
            <small>Перевести у</small>
            {columns.map(({ key, label, colour }) => (
              <button
                key={key}
                type="button"
                role="menuitem"
                className="kx-menu-item"
                onClick={() => {
                  setOpen(false)
                  onMove(order, key)
                }}
              >
                <i className="ord-board-dot" style={{ '--column': colour } as CSSProperties} />
                {label}
              </button>
            ))}
          </div>
        </Popover>
      )}
    </>
  )
}
