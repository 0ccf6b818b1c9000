import { formatUah, parseAmount } from '@/core/format'
import { isMarketplace } from '@/core/vocab/channels'
import { isCashOnDelivery, paymentKind } from '@/core/vocab/payments'
import type { OrderDetail, OrderRecord } from '@/orders/order'
import { owes } from '@/orders/owes'
import { owedOnDelivery, prepaidPart } from '@/waybills/cashOnDelivery'

type Order = OrderRecord & Partial<OrderDetail>

/** The buyer pays on the marketplace's own page: nothing comes from him to the seller's account. */
export const isPaidThere = ({ marketplace, payment_option_name }: Order): boolean =>
  isMarketplace(marketplace) && paymentKind(payment_option_name) === 'online'

/** A part has come that no bank tells of by itself. */
export function mayNotePrepaid(order: Order): boolean {
  const { sum, askable } = owes(order)
  return sum > 0 && askable > 0 && !isPaidThere(order)
}

const shown = (sum: number) => formatUah(sum, { unit: 'грн', digits: 'exact' })

/** The typed part with what it leaves to pay, or why it is none. */
export function readPrepaid(text: string, order: Order): { sum: number; rest: string } | { problem: string } {
  const sum = parseAmount(text) ?? 0
  const { sum: due, askable } = owes(order)
  const toCome = due - askable
  if (sum <= 0) return { problem: 'Вкажіть суму передоплати' }
  if (toCome > 0 && sum > askable)
    return { problem: `Посилка вже в дорозі й візьме ${shown(toCome)}: записати можна ${shown(askable)}` }
  if (sum >= due) return { problem: `До сплати ${shown(due)}. Прийшло все — натисніть «Оплачено»` }
  const later = { ...order, prepaid: prepaidPart(order) + sum }
  // Whoever has chosen less for the parcel had this money in mind.
  const left = Math.min(owedOnDelivery(later), order.collected_on_delivery || Infinity)
  return {
    sum,
    rest: isCashOnDelivery(order.payment_option_name)
      ? `Посилка візьме решту: ${shown(left)}`
      : `Покупцеві лишиться сплатити ${shown(owes(later).sum)}`,
  }
}
