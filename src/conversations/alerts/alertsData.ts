import { useRead } from '@/core/api/reads'
import type { RecentUnreadThread } from '../chat'

export interface RecentNewOrder {
  order_id: string | number
  marketplace: string
  shop_name: string
  client: string
  amount: number | null
}

/** A hidden tab is where a notification is wanted most. */
const POLLED = { refreshInterval: 30_000, refreshWhenHidden: true }

export const useRecentUnread = () =>
  useRead<{ threads?: RecentUnreadThread[] }>('/api/chats/recent-unread?limit=10', POLLED).data?.threads
export const useRecentOrders = () =>
  useRead<{ orders?: RecentNewOrder[] }>('/api/orders/recent-new?minutes=60', POLLED).data?.orders
