import { dotted } from '@/core/format'
import { safeHref } from '@/core/safeLink'
import { formatShortDateTime } from '@/core/time'
import { RETURN_STATE_LABELS } from '@/core/vocab/delivery'
import { type CustomerReturnRecord, type OrderDetail, orderFacts, untoldText } from '@/orders/order'
import { TAKES_GOODS_BACK } from '@/orders/takesGoodsBack'
import { unattachedText } from '@/payments/receiptRequests'
import { outdatedText } from '@/payments/receipts'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import { openExternal } from '../native'
import { currentPermissions } from '../permissions'
import { FlashLine } from '../screen_kit/FlashLine'
import { Fact, SmallButton, tap } from '../screen_kit/pieces'
import { SenderPointPicker } from '../screen_kit/SenderPointPicker'
import { type AutoWaybillResult, isPutBackByHand, shippingOf, waybillSubline } from './cardRules'
import { PrintButton } from './OrderFacts'
import type { OrderCard, OrderCardProps } from './useOrderCard'

export function WaybillSection({ card, onCreateTtn }: { card: OrderCard } & Pick<OrderCardProps, 'onCreateTtn'>) {
  const { order, waybill } = card
  const { isByNovaPoshta, isEpicentrOwn, isMeest, isPromByRozetka } = shippingOf(order)
  const { isCanceled } = orderFacts(order)
  return (
    <>
      {!order.ttn && isEpicentrOwn && (
        <Note className="pw-note">
          <b>{order.delivery_provider || order.delivery_service_name}</b>
          Накладну створіть у кабінеті Епіцентру — номер зʼявиться тут сам за кілька хвилин.
        </Note>
      )}
      {!order.ttn && isMeest && (
        <Note className="pw-note">
          <b>{order.delivery_provider || order.delivery_service_name}</b>
          Накладну Meest створіть у картці замовлення на сайті — номер зʼявиться тут сам.
        </Note>
      )}
      {!order.ttn && isPromByRozetka && (
        <Note className="pw-note">
          <b>Розетка Доставка</b>
          Prom приймає лише ЕН, створені у своєму кабінеті — зовнішні заборонені. Виписуй у Prom (кнопка внизу), сюди
          підтягнеться саме.
        </Note>
      )}
      {order.ttn && order.ttn_untold && !waybill.result && (
        <Note className="pw-note" tone="warning">
          {untoldText(order.ttn_untold)}
        </Note>
      )}
      {waybill.result && <WaybillResult made={waybill.result} card={card} />}
      {!order.ttn && !isCanceled && waybill.point && currentPermissions.act('ttn') && (
        <SenderPointPicker points={waybill.points} value={waybill.point.value} onChange={waybill.choosePoint} />
      )}
      {waybill.error && !order.ttn && (
        <ErrorNote className="pw-note">
          ✗ {waybill.error}
          {isByNovaPoshta && !waybill.isBusy && (
            <SmallButton onClick={tap(() => onCreateTtn(order))}>Виписати вручну →</SmallButton>
          )}
        </ErrorNote>
      )}
    </>
  )
}

const WaybillResult = ({ made, card }: { made: AutoWaybillResult; card: OrderCard }) => (
  <div className="kx-note-box pw-line" data-tone="positive" role="status" ref={bringIntoView}>
    <div className="pw-note ph-grow">
      <b>{made.ttn ? `✓ ТТН створено: ${made.ttn}` : '✓ Заявку на ТТН прийнято'}</b>
      {waybillSubline(made)}
      {!made.pushed_to_marketplace && made.push_error && (
        <span data-ink="amber">⚠ Не надіслано на маркетплейс: {made.push_error}</span>
      )}
      <FlashLine flash={card.labelLine.flash} />
    </div>
    {made.ttn && <PrintButton print={card.actions.print} />}
  </div>
)

export function MobileReturnToStockPanel({ order }: { order: OrderDetail }) {
  const { is_returning, return_state, stock_deducted, customer_return } = order
  if (customer_return) return <BuyersReturn known={customer_return} />
  if (!is_returning) return null
  const isWithBuyer = return_state === 'handed_over'
  const where = isWithBuyer ? 'Товар у покупця.' : 'Посилка повертається до вас.'
  const isPutBack = TAKES_GOODS_BACK.some(currentPermissions.act)
  return (
    <div className="ph-card ph-stack">
      <Fact label={<b>Повернення на склад</b>} tone={return_state === 'received_back' ? 'green' : 'amber'}>
        {(return_state && RETURN_STATE_LABELS[return_state]?.label) || ' '}
      </Fact>
      <p className="ph-hint">
        {!stock_deducted
          ? 'Товар цього замовлення вже на складі.'
          : !isPutBackByHand(order)
            ? where
            : isPutBack
              ? `${isWithBuyer ? `${where} Коли поверне` : 'Коли заберете посилку з відділення'} — «Ще» → «Повернути на склад».`
              : `${where} На склад ${isWithBuyer ? 'його' : 'її'} поставить той, хто має право повертати товар.`}
      </p>
    </div>
  )
}

function BuyersReturn({ known }: { known: CustomerReturnRecord }) {
  const { state, ttn, np_status, reason, received_at } = known
  const isWaiting = state === 'waiting'
  return (
    <div className="ph-card ph-stack">
      <Fact
        label={<b>{isWaiting ? 'Покупець повертає товар' : 'Покупець повернув товар'}</b>}
        tone={isWaiting ? 'amber' : 'green'}
      >
        {isWaiting ? 'чекаємо посилку' : dotted('на складі', received_at && formatShortDateTime(received_at))}
      </Fact>
      <Fact label="Накладна">{dotted(ttn, np_status)}</Fact>
      <Fact label="Причина">{reason}</Fact>
      {!isWaiting && <p className="ph-hint">Замовлення не рахується у виручці й прибутку.</p>}
    </div>
  )
}

export function ReceiptSection({
  order,
  receipt: { receipts, problem, unattached },
}: Pick<OrderCard, 'order' | 'receipt'>) {
  const outdated = outdatedText(receipts, order)
  const address = safeHref(receipts.sale?.tax_url)
  return (
    <>
      {receipts.sale?.fiscal_code && (
        <div className="pw-facts">
          <Fact label="Фіскальний чек" tone="green">
            {receipts.sale.fiscal_code}
            {address && (
              <>
                {' · '}
                <button type="button" className="ph-link" onClick={() => openExternal(address)}>
                  <u>відкрити чек</u>
                </button>
              </>
            )}
          </Fact>
        </div>
      )}
      {outdated && <Note tone="warning">{outdated}</Note>}
      {unattached && <Note tone="warning">{unattachedText(unattached)}</Note>}
      {problem && <ErrorNote>Чек: {problem}</ErrorNote>}
    </>
  )
}
