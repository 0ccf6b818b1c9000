import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson, type WriteMethod } from '@/core/api/requests'
import { formatShortDateTime } from '@/core/time'
import {
  type ChecklistItemRecord,
  dueFromField,
  dueToField,
  priorityOf,
  TASK_PRIORITY_OPTIONS,
  type TaskCountsRecord,
  type TaskLink,
  type TaskPriority,
  type TaskRecord,
  type TeamMentionRecord,
} from './task'

export type TaskFilter = 'open' | 'overdue' | 'today' | 'week' | 'done'

function listQuery(filter: TaskFilter | 'all') {
  const isStatus = filter === 'all' || filter === 'done' || filter === 'open'
  return `${isStatus ? `status=${filter}` : `status=open&due=${filter}`}&include_subtasks=true`
}

export const useTasks = (filter: TaskFilter | 'all') =>
  useRead<{ items?: TaskRecord[] }>(`/api/tasks?${listQuery(filter)}`, { refreshInterval: 30_000 })
export const useTaskCounts = () => useRead<TaskCountsRecord>('/api/tasks/counts', { refreshInterval: 60_000 }).data
export const useTask = (id: number) => useRead<TaskRecord>(`/api/tasks/${id}`)
export const useTeamMentions = () => useRead<{ items?: TeamMentionRecord[] }>('/api/team/mentions').data?.items ?? []

/** Ends when the screen shows the change: until then a second press would act on the old state. */
async function changeTasks(method: WriteMethod, path: string, body?: unknown) {
  await sendJson(method, `/api/tasks${path}`, body)
  await refreshKeys('/api/tasks')
}

export interface TaskFields {
  title: string
  description?: string | null
  priority?: TaskPriority
  due_at?: string | null
}
export const taskFieldsOf = ({ title, description, priority, due_at }: TaskRecord) => ({
  title,
  description: description || null,
  priority: priorityOf(priority),
  due_at: dueFromField(dueToField(due_at), due_at),
})
export const createTask = (task: TaskFields & Partial<TaskLink> & { parent_task_id?: number }) =>
  changeTasks('POST', '', task)
export const saveTask = (id: number, fields: TaskFields) => changeTasks('PATCH', `/${id}`, fields)
export const TASK_FIELD_NAMES = { title: 'Заголовок', description: 'Опис', priority: 'Пріоритет', due_at: 'Дедлайн' }
export const taskText = (field: string, value: unknown) => {
  if (field === 'priority') return TASK_PRIORITY_OPTIONS.find(([key]) => key === value)?.[1]
  return field === 'due_at' && value ? formatShortDateTime(String(value)) : undefined
}
export const readTask = (id: number) => readOnce<TaskRecord>(`/api/tasks/${id}`)
export const toggleTask = (task: TaskRecord) => changeTasks('PATCH', `/${task.id}`, { completed: !task.completed_at })
export const deleteTask = (id: number) => changeTasks('DELETE', `/${id}`)

export const addChecklistItem = (task: number, text: string) => changeTasks('POST', `/${task}/checklist/add`, { text })
export const toggleChecklistItem = (task: number, { id, done }: ChecklistItemRecord) =>
  changeTasks('POST', `/${task}/checklist/toggle`, { item_id: id, done: !done })
export const removeChecklistItem = (task: number, { id }: ChecklistItemRecord) =>
  changeTasks('DELETE', `/${task}/checklist/${encodeURIComponent(id)}`)
