import type { ChatThreadRecord } from '@/conversations/chat'
import '@/conversations/conversationsContract'
import { at } from '@/core/api/contract'
import { patchReads, refreshKeys, useRead } from '@/core/api/reads'
import '@/crm/crmContract'
import { apiGet } from '../api'
import { OPEN_TASKS, POLLED } from '../main/counters'
import type { ChatFilter } from '../vocab'

/** The view of Instagram's comments, which is no list of threads. */
export const COMMENTS = 'ig_comments'

/** The lists have no pages. */
export const MOST = 100

export const useThreads = ({ channel, isUnreadOnly }: ChatFilter) =>
  useRead(
    channel === COMMENTS ? null : at('/api/chats', { limit: MOST, marketplace: channel, unread: isUnreadOnly }),
    POLLED,
  )

export function showThreadAsRead(id: number) {
  const read: Partial<ChatThreadRecord> = { is_unread: false, unread_count: 0 }
  void patchReads('/api/chats', ({ items }) => ({
    items: items.map((thread) => (thread.id === id ? { ...thread, ...read } : thread)),
  }))
  void refreshKeys('/api/chats/counts')
}

export const useOpenTasks = () => useRead(OPEN_TASKS, POLLED)
export const readTask = (id: number) => apiGet(at('/api/tasks/:id', { id }))
export const refreshTasks = () => refreshKeys('/api/tasks')
