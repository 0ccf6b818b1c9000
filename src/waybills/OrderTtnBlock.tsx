import { useEffect, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { LazyPart } from '@/core/loading/LazyPart'
import { canDo, NO_RIGHT_TEXT } from '@/core/rights'
import { CARRIERS, carrierOf } from '@/core/vocab/carriers'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { CopyWaybillButton } from '@/orders/CopyWaybillButton'
import { carrierLabelButton, fulfillShopSelect, type OrderTtnBlockProps } from '@/orders/cardParts'
import { ownLabel } from '@/orders/labelGroups'
import { DeliveryStateBadge, TtnChip } from '@/orders/OrderCells'
import { areGoodsWithBuyer, type OrderDetail } from '@/orders/order'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { CreateWaybillPanel } from './block/CreateWaybillPanel'
import { isTtnTyped, ManualTtn } from './block/ManualTtn'
import { removeTtn } from './manualTtnData'
import { dropForm, useIsMakingWaybill } from './oneWaybill'
import './waybills.css'
import './OrderTtnBlock.css'

// Fetched together with the block: what came later would push the button away from under the pointer.
void fulfillShopSelect.fetch()

const HAS_LEFT =
  'Ця посилка вже поїхала. Прибрали помилково — впишіть той самий номер. Загубилась і надсилаєте товар удруге — спишіть загублений у «Складі»: замовлення списує товар лише раз.'
/** Of a wrong number, the order would keep what another parcel has collected. */
const STAYS_PAID =
  ' Замовлення лишиться оплаченим: якщо ця посилка була не його, зніміть позначку «Оплачено» в розділі «Оплата».'
const hasLeft = ({ delivery_status }: OrderDetail) => Boolean(delivery_status && delivery_status.category !== 'created')
/** Nova Poshta alone is asked to drop its own copy. */
function whatGoes(order: OrderDetail) {
  const isPaidByParcel = order.payment_status === 'paid' && isCashOnDelivery(order.payment_option_name)
  if (areGoodsWithBuyer(order) && isPaidByParcel) return HAS_LEFT + STAYS_PAID
  if (hasLeft(order)) return HAS_LEFT
  const carrier = carrierOf(order)
  if (carrier === 'nova_poshta')
    return 'Накладну видалимо в Новій Пошті (якщо її ще не передали до відправки) і прибремо із замовлення — назад вона не повернеться.'
  const whose = carrier === 'other' ? 'перевізника' : CARRIERS[carrier].label
  return `Приберемо її із замовлення — назад вона не повернеться. Саму накладну скасуйте в кабінеті ${whose}.`
}

/** The order's waybill: its number, the way to type one in or to take it away, and the ways to have one made. */
export default function OrderTtnBlock(props: OrderTtnBlockProps) {
  const { orderPk, currentTtn, order, variant = 'full' } = props
  const [isEditing, setEditing] = useState(() => isTtnTyped(orderPk, currentTtn))
  const { isBusy: isRemoving, failure, write, forgetFailure } = useWrite()
  const isMaking = useIsMakingWaybill(orderPk)
  const isFull = variant === 'full'
  const mayChange = canDo('ttn')
  useEffect(() => {
    if (currentTtn) dropForm(orderPk)
  }, [orderPk, currentTtn])

  function handleRemove() {
    const question = `Видалити ТТН «${currentTtn}»?\n\n${whatGoes(order)} Потім можна виписати нову.`
    if (isRemoving || !window.confirm(question)) return
    void write(async () => {
      const answer = await removeTtn({ id: orderPk, ttn: currentTtn })
      // Of a parcel that has left, there is nothing to delete.
      if (answer?.np_note && !hasLeft(order))
        window.alert(
          `Із замовлення ТТН прибрали, але в Новій Пошті видалити не вдалося: ${answer.np_note}\nВидаліть її в кабінеті НП, якщо вона там ще є.`,
        )
    })
  }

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
                onClick={handleRemove}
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
