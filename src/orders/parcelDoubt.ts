import { formatUah } from '@/core/format'
import { nextStatuses } from '@/core/vocab/orderPhases'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { isSentBackByBuyer, type OrderDetail, type OrderRecord, orderFacts, type SentBack } from './order'

type Returned = Pick<OrderRecord, 'payment_status' | 'payment_option_name' | 'fiscal'> & SentBack

/** Goods that came back and are sent anew: only the seller knows whether this is an exchange, or the money went back. */
export const returnedMoneyText = (order: Returned): string | null =>
  order.payment_status === 'paid' &&
  isCashOnDelivery(order.payment_option_name) &&
  (isSentBackByBuyer(order) || order.fiscal?.returned)
    ? 'Товар повернувся, а замовлення досі оплачене, тож нова посилка не братиме грошей. Якщо ви повернули оплату покупцеві, спершу зніміть позначку «Оплачено».'
    : null

/** How a cancelled order's goods can be sent after all: their money counts with a sale alone. */
export const canceledText = (order: Pick<OrderRecord, 'marketplace' | 'status'>): string =>
  nextStatuses(order).length > 0
    ? 'Замовлення скасовано. Щоб відправити товар, спершу змініть статус.'
    : 'Замовлення скасовано. Якщо покупець передумав, внесіть нове.'

/** What speaks against a parcel that one press makes. */
export function parcelDoubt(order: OrderRecord & Partial<OrderDetail>): string | null {
  const { isCanceled, isDelivered } = orderFacts(order)
  if (isCanceled) return 'Замовлення скасовано.'
  const { uncredited = 0 } = order
  if (uncredited > 0 && isCashOnDelivery(order.payment_option_name))
    return `У «Звірці» є незараховані ${formatUah(uncredited, { digits: 'exact' })} за це замовлення: посилка взяла б їх ще раз.`
  return returnedMoneyText(order) ?? (isDelivered ? 'Замовлення вже виконано.' : null)
}
