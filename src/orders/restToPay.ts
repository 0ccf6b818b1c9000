import { owedOnDelivery, prepaidPart } from '@/waybills/cashOnDelivery'
import { type OrderDetail, orderFacts } from './order'

/** What a buyer who has paid a part in advance still brings for his goods, also when he fetches them himself. */
export function restToPay(order: OrderDetail): number {
  const { isDelivered, isCanceled, isRefused } = orderFacts(order)
  return isDelivered || isCanceled || isRefused || prepaidPart(order) === 0 ? 0 : owedOnDelivery(order)
}
