import type { OrderRecord } from '@/orders/order'
import type { ChatThreadRecord } from './chat'

/** What a conversation tells of its order: the number at the channel may be another order's key, or occur in two shops. */
export type NamedOrder = Partial<Pick<ChatThreadRecord, 'order_id' | 'shop_id'>>

export const isOrderNamed = (order: Pick<OrderRecord, 'order_id' | 'shop_id'>, { order_id, shop_id }: NamedOrder) =>
  String(order.order_id) === String(order_id) && (!shop_id || order.shop_id === shop_id)
