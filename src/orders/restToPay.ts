import { toHundredths } from '@/core/format'
import { isPaidInFull, prepaidPart } from '@/waybills/cashOnDelivery'
import { type OrderDetail, orderFacts } from './order'

/** What a buyer who has paid a part in advance still brings for his goods, also when he fetches them himself. */
export function restToPay(order: OrderDetail): number {
  const { isDelivered, isCanceled, isRefused } = orderFacts(order)
  const prepaid = prepaidPart(order)
  if (isDelivered || isCanceled || isRefused || prepaid === 0 || isPaidInFull(order)) return 0
  return toHundredths(order.amount_total - prepaid)
}
