import { at } from '@/core/api/contract'
import { ofShop, readOnce } from '@/core/api/requests'
import { carrierOf } from '@/core/vocab/carriers'
import { isUnaccepted, orderPhase } from '@/core/vocab/orderPhases'
import type { OrderDetail, OrderRecord } from '@/orders/order'
import '@/orders/ordersContract'
import { parcelDoubts } from '@/orders/parcelDoubts'

/** Prom makes those of Rozetka's own delivery itself. */
const isCarried = (order: OrderRecord) => {
  const carrier = carrierOf(order)
  return carrier === 'nova_poshta' || (carrier === 'rozetka_delivery' && order.marketplace === 'rozetka')
}
/** Whether «Самі створювати ТТН» sends the order at once: a real waybill, for what may be settled otherwise. */
export const isSentByItself = (order: OrderRecord & Partial<OrderDetail>): boolean =>
  !order.ttn &&
  orderPhase(order) === 'working' &&
  !isUnaccepted(order) &&
  isCarried(order) &&
  parcelDoubts(order).length === 0

const PAGE = 200
/** Those that were accepted while it was off, of all ФОПи, whichever is chosen. */
export async function countSentByItself(): Promise<number> {
  const query = { marketplace: 'all', days: 14, status: 'processing', ttn: 'no', page_size: PAGE }
  for (let count = 0, page = 1; ; page++) {
    const { items, total } = await readOnce(at('/api/orders/list', { ...query, page }), { headers: ofShop(0) })
    count += items.filter(isSentByItself).length
    if (items.length === 0 || page * PAGE >= total) return count
  }
}
