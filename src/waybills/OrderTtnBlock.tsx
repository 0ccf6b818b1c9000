import { useEffect, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { LazyPart } from '@/core/loading/LazyPart'
import { canDo, NO_RIGHT_TEXT } from '@/core/rights'
import { CopyWaybillButton } from '@/orders/CopyWaybillButton'
import { carrierLabelButton, fulfillShopSelect, type OrderTtnBlockProps } from '@/orders/cardParts'
import { ownLabel } from '@/orders/labelGroups'
import { DeliveryStateBadge, TtnChip } from '@/orders/OrderCells'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { CreateWaybillPanel } from './block/CreateWaybillPanel'
import { isTtnTyped, ManualTtn } from './block/ManualTtn'
import { dropForm, useIsMakingWaybill } from './oneWaybill'
import { useTtnRemoval } from './ttnRemoval'
import './waybills.css'
import './OrderTtnBlock.css'

// Fetched together with the block: what came later would push the button away from under the pointer.
void fulfillShopSelect.fetch()

/** The order's waybill: its number, the way to type one in or to take it away, and the ways to have one made. */
export default function OrderTtnBlock(props: OrderTtnBlockProps) {
  const { orderPk, currentTtn, order, variant = 'full' } = props
  const [isEditing, setEditing] = useState(() => isTtnTyped(orderPk, currentTtn))
  const { isBusy: isRemoving, failure, remove, forgetFailure } = useTtnRemoval(order, currentTtn)
  const isMaking = useIsMakingWaybill(orderPk)
  const isFull = variant === 'full'
  const mayChange = canDo('ttn')
  useEffect(() => {
    if (currentTtn) dropForm(orderPk)
  }, [orderPk, currentTtn])

  if (isEditing) return <ManualTtn {...props} onClose={() => setEditing(false)} />

  return (
    <div className="wb-block" data-variant={variant}>
      <LazyPart part={fulfillShopSelect} order={order} />
      <div className="wb-number">
        <span className="wb-number-text">
          ТТН: {!currentTtn && <span className="wb-none">не виписано</span>}
          {currentTtn &&
            (isFull ? (
              <TtnChip
                ttn={currentTtn}
                deliveryProvider={order.delivery_provider}
                deliveryType={order.ttn_delivery_type}
              />
            ) : (
              <span className="kx-mono">{currentTtn}</span>
            ))}
        </span>
        {isFull && currentTtn && <CopyWaybillButton ttn={currentTtn} iconOnly />}
        {ownLabel(order) && <LazyPart part={carrierLabelButton} order={order} compact />}
        {isFull && order.delivery_status && <DeliveryStateBadge state={order.delivery_status} full />}
        {mayChange && (
          <span className="wb-number-actions">
            <button
              type="button"
              className="wb-link"
              disabled={isMaking}
              onClick={() => {
                forgetFailure()
                setEditing(true)
              }}
            >
              {currentTtn ? 'Змінити' : 'Вписати'}
            </button>
            {currentTtn && (
              <button
                type="button"
                className="wb-link"
                data-danger
                title="Прибрати ТТН (наприклад биту/невалідну)"
                disabled={isRemoving}
                onClick={() => void remove()}
              >
                {isRemoving ? '…' : 'Прибрати'}
              </button>
            )}
          </span>
        )}
      </div>
      <ErrorNote>{failure && errorText(failure)}</ErrorNote>
      {!currentTtn &&
        (mayChange ? (
          <CreateWaybillPanel order={order} />
        ) : (
          <p className="kx-hint" title={NO_RIGHT_TEXT}>
            Немає права створювати накладні
          </p>
        ))}
    </div>
  )
}
