import { refreshKeys } from '@/core/api/reads'
import type { ChecklistItemRecord, TaskPriority, TaskRecord } from '@/crm/task'
import { apiDelete, apiPatch, apiPost } from '../api'
import { inQuery } from '../screen_kit/workData'

/** Gives the task as the server has it now. */
async function changing(write: Promise<TaskRecord>): Promise<TaskRecord> {
  const task = await write
  void refreshKeys('/api/tasks')
  return task
}
const taskAddress = (id: number) => `/api/tasks/${id}`

export interface TaskValues {
  title: string
  description?: string | null
  priority: TaskPriority
  due_at: string | null
}
export const postTask = (values: TaskValues) => changing(apiPost('/api/tasks', values))
export const patchTask = (id: number, values: TaskValues) => changing(apiPatch(taskAddress(id), values))
export const removeTask = (id: number) => changing(apiDelete(taskAddress(id)))

export const addItem = (id: number, text: string) => changing(apiPost(`${taskAddress(id)}/checklist/add`, { text }))
export const tickItem = (id: number, item: ChecklistItemRecord) =>
  changing(apiPost(`${taskAddress(id)}/checklist/toggle`, { item_id: item.id, done: !item.done }))
export const removeItem = (id: number, item: ChecklistItemRecord) =>
  changing(apiDelete(`${taskAddress(id)}/checklist/${inQuery(item.id)}`))
