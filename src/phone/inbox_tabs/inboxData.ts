import type { ChatThreadRecord } from '@/conversations/chat'
import { patchReads, refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { TaskRecord } from '@/crm/task'
import { apiGet } from '../api'
import { POLLED } from '../main/counters'
import type { TaskView } from '../vocab'

interface Listed<Row> {
  items?: Row[]
}
const CHATS = '/api/chats?'
const TASKS = '/api/tasks?'

/** The view of Instagram's comments, which is no list of threads. */
export const COMMENTS = 'ig_comments'

export interface ChatFilter {
  channel: string | null
  isUnreadOnly: boolean
}

export function useThreads({ channel, isUnreadOnly }: ChatFilter) {
  const address = `${CHATS}limit=100${channel ? `&marketplace=${channel}` : ''}${isUnreadOnly ? '&unread=true' : ''}`
  return useRead<Listed<ChatThreadRecord>>(channel === COMMENTS ? null : address, POLLED)
}

const patchRow = <Row extends { id: number }>(list: string, id: number, patch: Partial<Row>) =>
  patchReads<Listed<Row>>(list, ({ items }) => ({
    items: items?.map((row) => (row.id === id ? { ...row, ...patch } : row)),
  }))

export function showThreadAsRead(id: number) {
  void patchRow<ChatThreadRecord>(CHATS, id, { is_unread: false, unread_count: 0 })
  void refreshKeys('/api/chats/counts')
}

export const useTasks = (view: TaskView) =>
  useRead<Listed<TaskRecord>>(
    `${TASKS}status=open${view === 'open' ? '' : `&due=${view}`}&include_subtasks=true&limit=100`,
    POLLED,
  )

export const readTask = (id: number) => apiGet<TaskRecord>(`/api/tasks/${id}`)
export const refreshTasks = () => refreshKeys('/api/tasks')

/** The row stays in the list until the next poll, so a slip of the finger can be taken back. */
export async function toggleTask({ id, completed_at }: TaskRecord) {
  const completed = !completed_at
  await patchRow<TaskRecord>(TASKS, id, { completed_at: completed ? new Date().toISOString() : null })
  try {
    await sendJson('PATCH', `/api/tasks/${id}`, { completed })
  } catch (problem) {
    await patchRow<TaskRecord>(TASKS, id, { completed_at })
    throw problem
  }
  void refreshKeys('/api/tasks/counts')
}
