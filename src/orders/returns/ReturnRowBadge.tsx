import { type MouseEvent, useState } from 'react'
import { byStatus, errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { canDo } from '@/core/rights'
import { RETURN_STATE_LABELS, type ReturnState } from '@/core/vocab/delivery'
import type { OrderRecord } from '../order'
import { RowIcon } from '../RowIcon'
import { TAKES_GOODS_BACK } from '../takesGoodsBack'
import './ReturnRowBadge.css'

const AWAITED = 'Покупець повертає товар — чекаємо посилку'

/** Presses here never open the order. */
const keepClick = (event: MouseEvent) => event.stopPropagation()

/** What a row of the list tells of goods on their way back. */
export function ReturnRowBadge({ order }: { order: OrderRecord }) {
  if (!order.stock_deducted) return null
  const state = order.return_state
  const label = state && RETURN_STATE_LABELS[state]?.label
  const isAwaited = order.customer_return_state === 'waiting'
  if (!isAwaited && !label) return null
  if (!isAwaited && state && TAKES_GOODS_BACK.some(canDo)) return <ReturnButton order={order} state={state} />
  const title = isAwaited ? AWAITED : `Посилка: ${label}`
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: nothing happens here
    <span
      className="ord-return"
      data-received={(!isAwaited && state === 'received_back') || undefined}
      role="img"
      title={title}
      aria-label={title}
      onClick={keepClick}
    >
      <RowIcon name="back" size={11} />
    </span>
  )
}

/** Once the parcel is fetched, two presses put its goods back on stock. */
function ReturnButton({ order, state }: { order: OrderRecord; state: ReturnState }) {
  const [isAsking, setAsking] = useState(false)
  const { isBusy, failure, write, forgetFailure } = useWrite({ staysBusy: true })
  const problem = failure && errorText(failure, byStatus)

  if (!isAsking) {
    const title = `Посилка: ${RETURN_STATE_LABELS[state].label}. Забрали — натисніть, щоб повернути товар на склад`
    return (
      <button
        type="button"
        className="ord-return"
        data-received={state === 'received_back' || undefined}
        title={title}
        aria-label={title}
        onClick={(event) => {
          keepClick(event)
          setAsking(true)
        }}
      >
        <RowIcon name="back" size={11} />
      </button>
    )
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only keeps presses between the buttons from opening the order
    // biome-ignore lint/a11y/useKeyWithClickEvents: the same
    <span className="ord-return-ask" onClick={keepClick}>
      <button
        type="button"
        className="ord-return"
        data-confirm
        title="Так, товар на складі"
        aria-label="Так, товар на складі"
        aria-busy={isBusy}
        disabled={isBusy}
        onClick={() => write(async () => (await import('../orderWrites')).returnToStock(order))}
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
        onClick={() => {
          setAsking(false)
          forgetFailure()
        }}
      >
        <RowIcon name="cross" size={11} />
      </button>
      {problem && (
        <span role="alert">
          {/* Without a mouse there is no tooltip. */}
          <button
            type="button"
            className="ord-return-problem"
            title={problem}
            aria-label={problem}
            onClick={() => showToast({ ok: false, title: problem })}
          >
            !
          </button>
        </span>
      )}
    </span>
  )
}
