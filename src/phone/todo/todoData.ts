import { refreshKeys } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { ChecklistItemRecord, TaskPriority, TaskRecord } from '@/crm/task'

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
export const postTask = (values: TaskValues) => changing(sendJson('POST', '/api/tasks', values))
export const patchTask = (id: number, values: TaskValues) => changing(sendJson('PATCH', taskAddress(id), values))
export const removeTask = (id: number) => changing(sendJson('DELETE', taskAddress(id)))

export const addItem = (id: number, text: string) =>
  changing(sendJson('POST', `${taskAddress(id)}/checklist/add`, { text }))
export const tickItem = (id: number, item: ChecklistItemRecord) =>
  changing(sendJson('POST', `${taskAddress(id)}/checklist/toggle`, { item_id: item.id, done: !item.done }))
export const removeItem = (id: number, item: ChecklistItemRecord) =>
  changing(sendJson('DELETE', `${taskAddress(id)}/checklist/${inQuery(item.id)}`))
