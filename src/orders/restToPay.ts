import { moneyOf, owedOnDelivery } from '@/waybills/cashOnDelivery'
import { type OrderDetail, orderFacts } from './order'

/** What a buyer who has paid a part still brings, also when he fetches his goods himself, or has had them for less. */
export function restToPay(order: OrderDetail): number {
  const { isDelivered, isCanceled, isRefused, isReturned } = orderFacts(order)
  if (isCanceled || isRefused || isReturned || (isDelivered && order.payment_status !== 'unpaid')) return 0
  return isDelivered || moneyOf(order).paid > 0 ? owedOnDelivery(order) : 0
}
