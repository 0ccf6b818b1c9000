import { Check, Copy, Printer } from 'lucide-react'
import { dotted } from '@/core/format'
import { paymentLabel } from '@/core/vocab/payments'
import { dialLink } from '@/crm/foundBuyer'
import { type DeliveryStatusRecord, parcelRecipient } from '@/orders/order'
import { owes } from '@/orders/owes'
import { useCopied } from '@/ui_kit/useCopied'
import { collectedGap, moneyOf, prepaidPart } from '@/waybills/cashOnDelivery'
import { isPriceTold } from '@/waybills/toldSum'
import { toneOf } from '../controls'
import { cleanProviderName, mobileFormatMoney } from '../format'
import { CarrierBadge } from '../order_rows/CarrierBadge'
import { currentPermissions } from '../permissions'
import { FlashLine } from '../screen_kit/FlashLine'
import { buyerOf, deliveryLook } from '../screen_kit/orderTexts'
import { Fact, IconButton, tap } from '../screen_kit/pieces'
import type { OrderCard } from './useOrderCard'

export function OrderFacts({ card }: { card: OrderCard }) {
  const { order } = card
  const { isLate } = owes(order)
  const method = paymentLabel(order.payment_option_name)
  const collected = order.collected_on_delivery ?? 0
  const gap = order.collected_on_delivery === undefined ? null : collectedGap(order, collected)
  const prepaid = prepaidPart(order)
  const recipient = parcelRecipient(order)
  const isForBuyer = recipient.name === buyerOf(order) && recipient.phone === order.phone
  const { tooMuch } = moneyOf(order)
  const showsCommission =
    !order.economics && order.commission_total != null && !currentPermissions.fin.has('commission')
  return (
    <div className="pw-facts">
      {order.ttn && <WaybillFact card={card} />}
      <FlashLine flash={card.labelLine.flash} />
      <DeliveryFact status={order.delivery_status} />
      <Fact label="Служба доставки">{cleanProviderName(order.delivery_provider)}</Fact>
      <Fact label="Отримувач">{!isForBuyer && dotted(recipient.name, recipient.phone)}</Fact>
      <Fact label="Адреса">{order.delivery_address}</Fact>
      <Fact label="Телефон">{order.phone && <a href={dialLink(order.phone)}>{order.phone}</a>}</Fact>
      <Fact label="Оплата" tone={isLate ? 'amber' : undefined}>
        {dotted(method, isLate && 'не оплачено')}
      </Fact>
      <Fact label="Ціна за домовленістю">{isPriceTold(order) && mobileFormatMoney(order.amount_total)}</Fact>
      <Fact label="Передоплата">{prepaid > 0 && mobileFormatMoney(prepaid)}</Fact>
      <Fact label="Переплата">{tooMuch > 0 && mobileFormatMoney(tooMuch)}</Fact>
      <Fact label="Післяплата" tone={gap ? 'amber' : undefined}>
        {(collected > 0 || gap) && dotted(mobileFormatMoney(collected), gap)}
      </Fact>
      <Fact label="Комісія маркетплейсу">{showsCommission && mobileFormatMoney(order.commission_total)}</Fact>
    </div>
  )
}

function WaybillFact({ card: { order, state, actions, line } }: { card: OrderCard }) {
  const { isCopied, copy } = useCopied(1_500)
  async function copyWaybillNumber() {
    if (!(await copy(order.ttn))) line.fail('Не вдалося скопіювати')
  }
  return (
    <Fact label="ТТН">
      <span className="pw-line">
        <span>
          <CarrierBadge
            ttn={order.ttn}
            deliveryProvider={order.delivery_provider}
            deliveryType={order.ttn_delivery_type}
          />
          {order.ttn}
        </span>
        <IconButton label="Копіювати ТТН" data-ink={isCopied ? 'green' : undefined} onClick={tap(copyWaybillNumber)}>
          {isCopied ? <Check size={17} /> : <Copy size={17} />}
        </IconButton>
        {state.hasLabel && currentPermissions.act('ttn') && <PrintButton print={actions.print} />}
      </span>
    </Fact>
  )
}

export const PrintButton = ({ print }: { print: OrderCard['actions']['print'] }) => (
  <IconButton label="Друк ТТН" disabled={print.isBusy} onClick={print.run}>
    <Printer size={17} />
  </IconButton>
)

function DeliveryFact({ status }: { status: DeliveryStatusRecord | null }) {
  const look = deliveryLook(status)
  if (!status || !look) return null
  const when = status.actual ? ` · отримано ${status.actual}` : status.scheduled && ` · орієнтовно ${status.scheduled}`
  return (
    <Fact label="Статус доставки">
      <span className="ph-ink" style={toneOf(look.colour)}>
        {look.label}
        {when}
      </span>
    </Fact>
  )
}
