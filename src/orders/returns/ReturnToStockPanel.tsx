import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { canDo } from '@/core/rights'
import { formatShortDateTime, withStop } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import type { ReturnPanelProps } from '../cardParts'
import type { OrderDetail } from '../order'
import { returnToStock } from '../orderWrites'
import { TAKES_GOODS_BACK } from '../takesGoodsBack'
import { ReturnStateBadge } from './ReturnStateBadge'
import './returns.css'

function stockText(order: OrderDetail, mayReturn: boolean): string {
  const { stock_deducted, stock_returned_manually_at, return_state } = order
  if (stock_deducted && return_state === 'handed_over')
    return mayReturn
      ? 'Товар у покупця. Коли поверне — поставте на склад.'
      : 'Товар у покупця. На склад його поставить той, хто має право повертати товар.'
  if (stock_deducted)
    return mayReturn
      ? 'Посилка повертається до вас. Коли заберете її з відділення — поверніть товар на склад.'
      : 'Посилка повертається до вас. На склад її поставить той, хто має право повертати товар.'
  if (stock_returned_manually_at)
    return withStop(`Товар повернуто на склад ${formatShortDateTime(stock_returned_manually_at)}`)
  return 'Товар цього замовлення вже на складі — повертати нічого.'
}

/** A parcel on its way back to the seller: once it is fetched, its goods go on the shelf again. */
export default function ReturnToStockPanel({ order }: ReturnPanelProps) {
  const [isAsking, setAsking] = useState(false)
  const { isBusy, failure, write } = useWrite({ staysBusy: true })
  const mayReturn = TAKES_GOODS_BACK.some(canDo)

  return (
    <div className="oret">
      <div className="oret-row">
        {isAsking && order.stock_deducted ? (
          <>
            <b>Повернути товар на склад?</b>
            <Button
              kind="primary"
              isBusy={isBusy}
              busyLabel="Повертаю…"
              onClick={() => write(() => returnToStock(order))}
            >
              Так, на склад
            </Button>
            <Button disabled={isBusy} onClick={() => setAsking(false)}>
              Скасувати
            </Button>
          </>
        ) : (
          mayReturn && (
            <Button kind="primary" disabled={!order.stock_deducted} onClick={() => setAsking(true)}>
              Товар повернувся — на склад
            </Button>
          )
        )}
        <ReturnStateBadge state={order.return_state} />
      </div>
      {failure ? <ErrorNote error={failure} otherwise={byStatus} /> : <p>{stockText(order, mayReturn)}</p>}
    </div>
  )
}
