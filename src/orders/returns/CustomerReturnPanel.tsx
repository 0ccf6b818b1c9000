import { Truck, Undo2 } from 'lucide-react'
import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { canDo } from '@/core/rights'
import { formatShortDateTime } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import type { ReturnPanelProps } from '../cardParts'
import type { CustomerReturnRecord } from '../order'
import { dropCustomerReturn, receiveCustomerReturn } from '../orderWrites'
import { TAKES_GOODS_BACK } from '../takesGoodsBack'
import { useIsPutBackByHand } from './useIsPutBackByHand'
import './returns.css'

/** Goods that the buyer sends back, or has sent back: other buttons, which don't rest with those that brought them. */
export default function CustomerReturnPanel({ order }: ReturnPanelProps) {
  const known = order.customer_return
  return known && <KnownReturn key={known.state} order={order} known={known} />
}

function KnownReturn({ order, known }: ReturnPanelProps & { known: CustomerReturnRecord }) {
  const { isBusy, failure, write } = useWrite({ staysBusy: true })
  const [isDropping, setDropping] = useState(false)
  const isWaiting = known.state === 'waiting'
  const isByHand = useIsPutBackByHand(order)
  const mayTakeIn = TAKES_GOODS_BACK.some(canDo)
  const received = known.received_at ? ` з ${formatShortDateTime(known.received_at)}` : ''

  function end(isDropped: boolean) {
    setDropping(isDropped)
    void write(() => (isDropped ? dropCustomerReturn(order) : receiveCustomerReturn(order)))
  }

  function undo() {
    if (window.confirm('Товар досі в покупця? Він знову спишеться зі складу, а замовлення рахуватиметься у виручці.'))
      end(true)
  }

  return (
    <div className="oret oret-framed" data-waiting={isWaiting || undefined}>
      <h4>
        <Undo2 size={15} aria-hidden="true" />
        {isWaiting ? 'Покупець повертає товар — чекаємо посилку' : `Покупець повернув товар — на складі${received}`}
      </h4>
      {known.ttn && (
        <p className="oret-ttn">
          <Truck size={14} aria-hidden="true" />
          <span>
            {known.carrier === 'np' ? 'Нова Пошта' : 'Накладна'} {known.ttn}
            {known.np_status && <small> · {known.np_status}</small>}
          </span>
        </p>
      )}
      {known.reason && <p>Причина: {known.reason}</p>}
      {!isWaiting && <p>Замовлення не рахується у виручці й прибутку.</p>}
      {!isWaiting && canDo('order_cancel') && (
        <div className="oret-row">
          <Button disabled={isBusy} title="Товар знову спишеться зі складу, а замовлення рахуватиметься" onClick={undo}>
            {isBusy ? 'Скасовую…' : 'Це помилка'}
          </Button>
        </div>
      )}
      {isWaiting && (
        <div className="oret-row">
          {mayTakeIn && (
            <Button kind="primary" disabled={isBusy} onClick={() => end(false)}>
              {isBusy && !isDropping ? 'Повертаю…' : 'Посилка прийшла — на склад'}
            </Button>
          )}
          {canDo('order_cancel') && (
            <Button disabled={isBusy} onClick={() => end(true)}>
              {isBusy && isDropping ? 'Скасовую…' : 'Покупець передумав'}
            </Button>
          )}
        </div>
      )}
      {isWaiting &&
        !failure &&
        (known.carrier === 'np' && !isByHand ? (
          <p className="oret-hint">Коли Нова Пошта покаже «отримано», товар повернеться на склад сам.</p>
        ) : (
          !mayTakeIn && <p className="oret-hint">На склад її поставить той, хто має право повертати товар.</p>
        ))}
      <ErrorNote error={failure} otherwise={byStatus} />
    </div>
  )
}
