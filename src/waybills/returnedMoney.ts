import { isCashOnDelivery } from '@/core/vocab/payments'
import { type OrderDetail, type OrderRecord, orderFacts } from '@/orders/order'

/** Goods that came back and are sent anew: only the seller knows whether this is an exchange, or the money went back. */
export const returnedMoneyText = (order: OrderRecord & Partial<OrderDetail>): string | null =>
  order.payment_status === 'paid' &&
  isCashOnDelivery(order.payment_option_name) &&
  (orderFacts(order).isReturned || order.fiscal?.returned)
    ? 'Товар повернувся, а замовлення досі оплачене, тож нова посилка не братиме грошей. Якщо ви повернули оплату покупцеві, спершу зніміть позначку «Оплачено».'
    : null
