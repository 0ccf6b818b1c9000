import { Trash2 } from 'lucide-react'
import { memo, useRef, useState } from 'react'
import { mayDeleteOrder } from '@/orders/orderData'
import { confirmDeleteManualOrder } from '../screen_kit/workData'
import { type ListedOrder, MobileOrderRow, type OrderRowProps } from './MobileOrderRow'

const OPEN_PX = -84
const FLICK_PX_PER_S = -400
const GIVE = 0.15

interface Props extends OrderRowProps {
  onDeleted: (order: ListedOrder) => void
}

/** A row of the orders' list; one that may be deleted can be swiped away. */
export const SwipeOrderRow = memo(function SwipeOrderRow({ onDeleted, ...row }: Props) {
  // One tree in both modes: the row that is being held must outlive the start of a selection.
  return <Swiped {...row} onDeleted={onDeleted} canSwipe={!row.selectMode && mayDeleteOrder(row.o)} />
})

function Swiped({ canSwipe, onDeleted, onOpen, ...row }: Props & { canSwipe: boolean }) {
  const [isOpen, setOpen] = useState(false)
  const [dragged, setDragged] = useState<number | null>(null)
  const [isDeleting, setDeleting] = useState(false)
  // Where the row has been drawn to is of no use here: a quick finger lifts before its last move is drawn.
  const drag = useRef({ from: 0, x: 0, at: 0, speed: 0, offset: 0, isDown: false, hasMoved: false })
  const resting = isOpen && canSwipe ? OPEN_PX : 0
  const shown = dragged ?? resting

  function handleDown({ clientX, timeStamp }: React.PointerEvent) {
    const still = { speed: 0, offset: resting, hasMoved: false }
    drag.current = { from: clientX, x: clientX, at: timeStamp, isDown: canSwipe, ...still }
  }
  function handleMove({ clientX, timeStamp }: React.PointerEvent) {
    const { from, x, at, isDown, hasMoved } = drag.current
    if (!isDown || (!hasMoved && Math.abs(clientX - from) <= 8)) return
    const speed = ((clientX - x) / Math.max(1, timeStamp - at)) * 1000
    const wanted = Math.min(0, resting + clientX - from)
    const offset = wanted < OPEN_PX ? OPEN_PX + (wanted - OPEN_PX) * GIVE : wanted
    drag.current = { ...drag.current, x: clientX, at: timeStamp, speed, offset, hasMoved: true }
    setDragged(offset)
  }
  function handleUp({ timeStamp }: React.PointerEvent) {
    const { speed, at, offset, isDown, hasMoved } = drag.current
    drag.current.isDown = false
    if (isDown && hasMoved) setOpen(offset < OPEN_PX / 2 || (speed < FLICK_PX_PER_S && timeStamp - at < 100))
    setDragged(null)
  }
  function handleTap(order: ListedOrder) {
    if (drag.current.hasMoved) drag.current.hasMoved = false
    else if (resting) setOpen(false)
    else onOpen(order)
  }
  async function handleDelete() {
    setDeleting(true)
    if (await confirmDeleteManualOrder(row.o)) onDeleted(row.o)
    else setDeleting(false)
  }

  return (
    <div className="pw-swipe" data-dragged={dragged !== null || undefined}>
      <div
        style={shown ? { translate: `${shown}px` } : undefined}
        onPointerDown={handleDown}
        onPointerMove={handleMove}
        onPointerUp={handleUp}
        onPointerCancel={handleUp}
        onPointerLeave={handleUp}
      >
        <MobileOrderRow {...row} onOpen={handleTap} />
      </div>
      {canSwipe && shown < 0 && (
        <button
          type="button"
          className="pw-swipe-delete"
          aria-label={`Видалити замовлення №${row.o.id}`}
          style={{ opacity: Math.min(1, shown / (OPEN_PX * 0.4)) }}
          disabled={isDeleting}
          onClick={handleDelete}
        >
          {isDeleting ? '…' : <Trash2 size={20} />}
        </button>
      )}
    </div>
  )
}
