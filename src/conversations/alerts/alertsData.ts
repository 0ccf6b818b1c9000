import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import '@/orders/ordersContract'
import '../conversationsContract'

/** A hidden tab is where a notification is wanted most. */
const POLLED = { refreshInterval: 30_000, refreshWhenHidden: true }

export const useRecentUnread = () => useRead(at('/api/chats/recent-unread', { limit: 10 }), POLLED).data?.threads
export const useRecentOrders = () => useRead(at('/api/orders/recent-new', { minutes: 60 }), POLLED).data?.orders
