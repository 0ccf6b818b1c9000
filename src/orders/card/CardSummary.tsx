import { Printer, TriangleAlert } from 'lucide-react'
import type { CSSProperties } from 'react'
import { getActiveShopId } from '@/core/api/browserSession'
import { formatOwnSum, pluralForm } from '@/core/format'
import { Note } from '@/ui_kit/Note'
import { CopyWaybillButton } from '../CopyWaybillButton'
import { PaymentPill, WaybillPrintedMark } from '../OrderBadges'
import { DeliveryStateBadge, OrderStatusPill, TtnChip } from '../OrderCells'
import { ASKS_TO_CANCEL, ORDER_PROGRESS_COLORS, ORDER_PROGRESS_STEPS, type OrderDetail, untoldText } from '../order'
import type { PrintTtn } from '../screenParts'
import { type Card, orderAlerts } from './cardFacts'

export function CardSummary({ card, onPrintTtn }: { card: Card; onPrintTtn: PrintTtn }) {
  const { order, facts } = card
  return (
    <div className="kx-op-summary ocard-summary">
      <div className="ocard-sum">
        <b>
          {formatOwnSum(order.amount_total)}&nbsp;<small>грн</small>
        </b>
        <OrderStatusPill status={order.status} name={order.status_label_uk} mp={order.marketplace} />
        <WaybillPrintedMark at={order.waybill_printed_at} />
        {order.payment_option_name && <PaymentPill order={order} />}
      </div>
      {order.shop_name && !getActiveShopId() && <div className="ocard-shop">{order.shop_name}</div>}
      {facts.progress !== null && <Progress step={facts.progress} />}
      <OrderWaybillLine data={order} printable={facts.isPrintable} onPrintTtn={onPrintTtn} />
      <OrderCardAlerts card={card} />
    </div>
  )
}

const Progress = ({ step }: { step: number }) => (
  <ol className="ocard-progress">
    {ORDER_PROGRESS_STEPS.map((name, index) => (
      <li
        key={name}
        data-state={index < step ? 'past' : index === step ? 'now' : undefined}
        aria-current={index === step ? 'step' : undefined}
        style={{ '--step': ORDER_PROGRESS_COLORS[index] } as CSSProperties}
      >
        {name}
      </li>
    ))}
  </ol>
)

interface WaybillProps {
  data: OrderDetail
  printable: boolean
  onPrintTtn: PrintTtn
}
function OrderWaybillLine({ data, printable, onPrintTtn }: WaybillProps) {
  const { ttn, delivery_status } = data
  if (!ttn) return null
  const { actual, scheduled } = delivery_status ?? {}
  return (
    <div className="kx-op-ttnline">
      <span className="ocard-ttn">
        <TtnChip ttn={ttn} deliveryProvider={data.delivery_provider} deliveryType={data.ttn_delivery_type} />
        <CopyWaybillButton ttn={ttn} iconOnly />
        {printable && (
          <button
            type="button"
            className="oc-copy"
            title="Друк ТТН"
            aria-label="Друк ТТН"
            onClick={() => onPrintTtn(ttn, data)}
          >
            <Printer size={13} aria-hidden="true" />
          </button>
        )}
      </span>
      {(actual || scheduled) && <small>{actual ? `отримано ${actual}` : `орієнтовно ${scheduled}`}</small>}
      <DeliveryStateBadge state={delivery_status} full />
    </div>
  )
}

function OrderCardAlerts({ card: { order } }: { card: Card }) {
  const { unlinked, missing, toBuy, isUnpaid } = orderAlerts(order)
  const pills = [
    { isOn: unlinked > 0, text: `${unlinked} ${pluralForm(unlinked, 'товар', 'товари', 'товарів')} не привʼязано` },
    { isOn: missing > 0, text: `Немає на складі: ${missing}` },
    { isOn: toBuy > 0, text: `Чекає постачання: ${toBuy}`, tone: 'warn' },
    { isOn: isUnpaid, text: 'Очікує оплати', tone: 'warn' },
  ].filter(({ isOn }) => isOn)
  return (
    <>
      {order.client_notes && (
        <div className="ocard-buyer-note">
          <b>Примітка покупця</b>
          {order.client_notes}
        </div>
      )}
      {order.asks_to_cancel && <Note tone="warning">{ASKS_TO_CANCEL}</Note>}
      {order.ttn_untold && <Note tone="warning">{untoldText(order.ttn_untold)}</Note>}
      {pills.length > 0 && (
        <div className="ocard-alerts">
          {pills.map(({ text, tone = 'danger' }) => (
            <span key={text} className={`glass-pill ${tone}`}>
              <TriangleAlert size={11} aria-hidden="true" />
              {text}
            </span>
          ))}
        </div>
      )}
    </>
  )
}
