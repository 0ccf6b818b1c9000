import type { ChatThreadRecord } from '@/conversations/chat'
import '@/conversations/conversationsContract'
import { at } from '@/core/api/contract'
import { patchReads, refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import '@/crm/crmContract'
import { apiGet } from '../api'
import { POLLED } from '../main/counters'
import type { ChatFilter, TaskView } from '../vocab'

/** The view of Instagram's comments, which is no list of threads. */
export const COMMENTS = 'ig_comments'

export const useThreads = ({ channel, isUnreadOnly }: ChatFilter) =>
  useRead(
    channel === COMMENTS ? null : at('/api/chats', { limit: 100, marketplace: channel, unread: isUnreadOnly }),
    POLLED,
  )

const withRow = <Row extends { id: number }>(items: Row[], id: number, patch: Partial<Row>) =>
  items.map((row) => (row.id === id ? { ...row, ...patch } : row))

export function showThreadAsRead(id: number) {
  const read: Partial<ChatThreadRecord> = { is_unread: false, unread_count: 0 }
  void patchReads('/api/chats', ({ items }) => ({ items: withRow(items, id, read) }))
  void refreshKeys('/api/chats/counts')
}

export const useTasks = (view: TaskView) =>
  useRead(
    at('/api/tasks', { status: 'open', due: view !== 'open' && view, include_subtasks: true, limit: 100 }),
    POLLED,
  )

export const readTask = (id: number) => apiGet(at('/api/tasks/:id', { id }))
export const refreshTasks = () => refreshKeys('/api/tasks')

/** The row stays in the list until the next poll, so a slip of the finger can be taken back. */
export async function completeTask(id: number, completed: boolean) {
  await sendJson('PATCH', at('/api/tasks/:id', { id }), { completed })
  const completed_at = completed ? new Date().toISOString() : null
  await patchReads('/api/tasks', ({ items }) => ({ items: withRow(items, id, { completed_at }) }))
  void refreshKeys('/api/tasks/counts')
}
