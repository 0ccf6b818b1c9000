import { formatUah } from '@/core/format'
import { LazyPart } from '@/core/loading/LazyPart'
import { canDo } from '@/core/rights'
import { paymentLabel } from '@/core/vocab/payments'
import { collectedGap, moneyOf, paidBefore } from '@/waybills/cashOnDelivery'
import { isPriceTold } from '@/waybills/toldSum'
import { fiscalReceiptBlock, invoiceButton, orderPaymentActions } from '../cardParts'
import { prepaidMistake } from '../moneyBack'
import { owes, restToPay } from '../owes'
import { type Card, isReceiptStep, paymentState, paymentSummary } from './cardFacts'
import { DetailRow, OrderCardSection, type SectionFrame } from './OrderCardSection'
import { PrepaidRow } from './PrepaidRow'
import { RozetkaPaymentChange } from './RozetkaPaymentChange'
import { ToldSumLink } from './ToldSumLink'

/** Whether anything about money can be done or shown; a receipt that is the next step stands there. */
export function hasPayment({ order, shop, hasRegister, step }: Card): boolean {
  const mayAskForMoney = shop?.has_requisites || shop?.has_acquire
  return Boolean(order.payment_option_name || mayAskForMoney || (hasRegister && !isReceiptStep(step)))
}

export function PaymentSection({ card, frame }: { card: Card; frame: SectionFrame }) {
  const { order, hasRegister, step } = card
  const { payment_option_name, collected_on_delivery: collected = 0 } = order
  const gap = order.collected_on_delivery === undefined ? null : collectedGap(order, collected)
  const state = paymentState(order)
  const rest = restToPay(order)
  const { tooMuch } = moneyOf(order)
  const ofOrder = { orderPk: order.id, order }
  return (
    <OrderCardSection {...frame} title="Оплата" summary={paymentSummary(order)}>
      {payment_option_name && (
        <DetailRow label="Спосіб">
          {paymentLabel(payment_option_name)}
          {state && <span data-tone={owes(order).isPaid ? 'positive' : 'warning'}>{state}</span>}
          {order.marketplace === 'rozetka' && canDo('order_status') && <RozetkaPaymentChange order={order} />}
        </DetailRow>
      )}
      {rest > 0 && (
        <DetailRow label="До сплати">
          {formatUah(rest, { unit: 'грн' })}
          {paidBefore(order) > 0 && ' — решту сплачено'}
        </DetailRow>
      )}
      {order.told_sum && (
        <DetailRow label={isPriceTold(order) ? 'Ціна за домовленістю' : 'Ціна'}>
          {formatUah(order.amount_total, { unit: 'грн' })}
          <ToldSumLink order={order} />
        </DetailRow>
      )}
      <PrepaidRow order={order} />
      {tooMuch > 0 && prepaidMistake(order)?.what !== 'Переплата' && (
        <DetailRow label="Переплата">{formatUah(tooMuch, { unit: 'грн' })}</DetailRow>
      )}
      {(collected > 0 || gap) && (
        <DetailRow label="Післяплата">
          {formatUah(collected, { unit: 'грн' })}
          {gap && <span data-tone="warning">{gap}</span>}
        </DetailRow>
      )}
      <LazyPart part={orderPaymentActions} {...ofOrder} />
      <DetailRow label="Рахунок">
        <LazyPart part={invoiceButton} {...ofOrder} />
      </DetailRow>
      {hasRegister && !isReceiptStep(step) && (
        <DetailRow label="Чек">
          <LazyPart part={fiscalReceiptBlock} {...ofOrder} bare />
        </DetailRow>
      )}
    </OrderCardSection>
  )
}
