import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import '@/orders/ordersContract'
import '../conversationsContract'
import { mayNotify } from './notifications'

/** A hidden tab is where a notification is wanted most. One that may show none tells what has come when it is seen again. */
const polled = () => ({ refreshInterval: 30_000, refreshWhenHidden: mayNotify() })

export const useRecentUnread = () => useRead(at('/api/chats/recent-unread', { limit: 10 }), polled()).data?.threads
export const useRecentOrders = () => useRead(at('/api/orders/recent-new', { minutes: 60 }), polled()).data?.orders
