import { formatUah, parseAmount } from '@/core/format'
import { isMarketplace } from '@/core/vocab/channels'
import { isCashOnDelivery, paymentKind } from '@/core/vocab/payments'
import { type OrderDetail, type OrderRecord, orderFacts } from '@/orders/order'
import { dueOf, owedOnDelivery, prepaidPart } from '@/waybills/cashOnDelivery'

type Order = OrderRecord & Partial<OrderDetail>

/** A part has come that no bank tells of by itself. Once the parcel has left, the carrier collects what it was told to. */
export function mayNotePrepaid(order: Order): boolean {
  const isHere = (order.delivery_status?.category ?? 'created') === 'created'
  // What is paid on a marketplace's own page never comes to the seller in parts.
  const isPaidThere = isMarketplace(order.marketplace) && paymentKind(order.payment_option_name) === 'online'
  return !orderFacts(order).isUnsold && dueOf(order) > 0 && isHere && !isPaidThere
}

const shown = (sum: number) => formatUah(sum, { unit: 'грн', digits: 'exact' })

/** The typed part with what it leaves to pay, or why it is none. */
export function readPrepaid(text: string, order: Order): { sum: number; rest: string } | { problem: string } {
  const sum = parseAmount(text) ?? 0
  const due = dueOf(order)
  if (sum <= 0) return { problem: 'Вкажіть суму передоплати' }
  if (sum >= due) return { problem: `До сплати ${shown(due)}. Прийшло все — натисніть «Оплачено»` }
  const later = { ...order, prepaid: prepaidPart(order) + sum }
  return {
    sum,
    rest: isCashOnDelivery(order.payment_option_name)
      ? `Посилка візьме решту: ${shown(owedOnDelivery(later))}`
      : `Покупцеві лишиться сплатити ${shown(dueOf(later))}`,
  }
}
