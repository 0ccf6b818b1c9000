import type { ChatThreadRecord } from '@/conversations/chat'
import type { OrderRecord } from '@/orders/order'
import { buyerOf } from '../screen_kit/orderTexts'

/** What is known of a conversation before its own record has come. */
export type ThreadSeed = Partial<ChatThreadRecord>

export const threadSeedOf = (id: number, order: OrderRecord): ThreadSeed & { id: number } => ({
  id,
  order_id: order.order_id,
  shop_id: order.shop_id,
  customer_name: buyerOf(order),
  customer_phone: order.phone,
})
