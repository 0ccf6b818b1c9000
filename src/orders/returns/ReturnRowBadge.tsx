import { type MouseEvent, useState } from 'react'
import { RETURN_STATE_LABELS } from '@/core/delivery'
import type { OrderRecord } from '../order'
import { returnToStock } from '../orderData'
import { RowIcon } from '../RowIcon'
import { refusalText } from '../refusalText'
import './ReturnRowBadge.css'

const AWAITED = 'Покупець повертає товар — чекаємо посилку'

/** A parcel on its way back, in a row of the list: once it is fetched, two presses put its goods back on stock. */
export function ReturnRowBadge({ order }: { order: OrderRecord }) {
  const [isAsking, setAsking] = useState(false)
  const [isBusy, setBusy] = useState(false)
  const [problem, setProblem] = useState('')
  if (!order.stock_deducted) return null
  if (order.customer_return_state === 'waiting')
    return (
      <span className="ord-return" role="img" title={AWAITED} aria-label={AWAITED}>
        <RowIcon name="back" size={11} />
      </span>
    )
  const state = order.return_state && RETURN_STATE_LABELS[order.return_state]
  if (!state) return null

  async function handleConfirm() {
    setBusy(true)
    setProblem('')
    try {
      await returnToStock(order)
      setAsking(false)
    } catch (failure) {
      setProblem(refusalText(failure))
    } finally {
      setBusy(false)
    }
  }
  const press = (action: () => void) => (event: MouseEvent) => {
    event.stopPropagation()
    action()
  }

  if (!isAsking) {
    const title = `Посилка: ${state.label}. Забрали — натисніть, щоб повернути товар на склад`
    return (
      <button
        type="button"
        className="ord-return"
        data-received={order.return_state === 'received_back' || undefined}
        title={title}
        aria-label={title}
        onClick={press(() => setAsking(true))}
      >
        <RowIcon name="back" size={11} />
      </button>
    )
  }
  return (
    <span className="ord-return-ask">
      <button
        type="button"
        className="ord-return"
        data-confirm
        title="Так, товар на складі"
        aria-label="Так, товар на складі"
        aria-busy={isBusy}
        disabled={isBusy}
        onClick={press(handleConfirm)}
      >
        {isBusy ? <span className="ord-return-spin kx-spin" /> : <RowIcon name="tick" size={11} strokeWidth={3} />}
      </button>
      <button
        type="button"
        className="ord-return"
        data-cancel
        title="Скасувати"
        aria-label="Скасувати"
        disabled={isBusy}
        onClick={press(() => setAsking(false))}
      >
        <RowIcon name="cross" size={11} />
      </button>
      {problem && (
        <span className="ord-return-problem" role="alert" title={problem} aria-label={problem}>
          !
        </span>
      )}
    </span>
  )
}
