import { at } from '@/core/api/contract'
import { rereadKeys, thenRefreshed, unlessStored } from '@/core/api/freshReads'
import { patchReads, refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { recordAt } from '@/core/api/sharedRecord'
import { showToast } from '@/core/events'
import { dropKept } from '@/core/kept'
import { having } from '@/core/merged'
import { formatShortDateTime } from '@/core/time'
import type { TaskFields } from './crmContract'
import './crmContract'
import {
  type ChecklistItemRecord,
  dueFromField,
  dueToField,
  priorityOf,
  TASK_PRIORITY_OPTIONS,
  type TaskLink,
  type TaskRecord,
} from './task'

const taskAddress = (id: number) => at('/api/tasks/:id', { id })
export const useTasks = (status: 'open' | 'done' | 'all') =>
  useRead(at('/api/tasks', { status, include_subtasks: true }), { refreshInterval: 30_000 })
export const useTask = (id: number) => useRead(taskAddress(id))
export const useTeamMentions = () => useRead('/api/team/mentions').data?.items ?? []

/** Ends when the screen shows the change: until then a second press would act on the old state. */
const changeTasks = <T>(write: Promise<T>) => thenRefreshed(write, '/api/tasks')
export const rereadTasks = () => rereadKeys('/api/tasks')

export const taskFieldsOf = ({ title, description, priority, due_at }: TaskRecord) => ({
  title,
  description: description || null,
  priority: priorityOf(priority),
  due_at: dueFromField(dueToField(due_at), due_at),
})
export const createTask = (task: TaskFields & Partial<TaskLink> & { parent_task_id?: number }) =>
  changeTasks(sendJson('POST', '/api/tasks', task))
/** The tasks' page opens as a calendar, where a task without a due time is nowhere. */
export const tellUndated = () =>
  showToast({ ok: true, title: 'Задачу додано', text: 'Без терміну вона є лише в «Задачах», у списку «Активні».' })
export const taskAt = (id: number) => recordAt(taskAddress(id), taskFieldsOf, '/api/tasks')
export const saveTask = (id: number, fields: TaskFields) => sendJson('PATCH', taskAddress(id), fields)
export const TASK_FIELD_NAMES = { title: 'Заголовок', description: 'Опис', priority: 'Пріоритет', due_at: 'Дедлайн' }
export const taskText = (field: string, value: unknown) => {
  if (field === 'priority') return TASK_PRIORITY_OPTIONS.find(([key]) => key === value)?.[1]
  return field === 'due_at' && value ? formatShortDateTime(String(value)) : undefined
}
/**
 * The row stays in its list until the next poll: a slip can be taken back, and whoever ticks off one task after another
 * meets none that has just moved up.
 */
export async function completeTask(id: number, completed: boolean) {
  try {
    const isStored = ({ completed_at }: TaskRecord) => Boolean(completed_at) === completed
    await sendJson('PATCH', taskAddress(id), { completed }).catch(unlessStored(taskAddress(id), isStored))
  } catch (problem) {
    void refreshKeys('/api/tasks')
    throw problem
  }
  const completed_at = completed ? new Date().toISOString() : null
  await patchReads('/api/tasks', ({ items }) => ({
    items: items.map((task) => (task.id === id ? { ...task, completed_at } : task)),
  }))
  await refreshKeys('/api/tasks/')
}
/** Under which a text waits while its task is closed. */
export const stepKey = (task: number) => `new-step:${task}`
export const subtaskKey = (task: number) => `new-subtask:${task}`
export async function deleteTask(id: number) {
  await changeTasks(sendJson('DELETE', taskAddress(id)))
  for (const key of [stepKey(id), subtaskKey(id)]) dropKept(key)
}

export const addChecklistItem = (id: number, text: string) =>
  changeTasks(sendJson('POST', at('/api/tasks/:id/checklist/add', { id }), { text }))
export function tickChecklistItem(task: number, { id }: ChecklistItemRecord, done: boolean) {
  const write = sendJson('POST', at('/api/tasks/:id/checklist/toggle', { id: task }), { item_id: id, done })
  const isStored = ({ checklist = [] }: TaskRecord) => checklist.some(having({ id, done }))
  return changeTasks(write.catch(unlessStored(taskAddress(task), isStored)))
}
export const removeChecklistItem = (task: number, { id }: ChecklistItemRecord) =>
  changeTasks(sendJson('DELETE', at('/api/tasks/:id/checklist/:item', { id: task, item: id })))
/** For whoever has removed a step by mistake: it comes back as the last one. */
export const stepBack = (task: number, { text, done }: ChecklistItemRecord) => ({
  done: `Пункт «${text}» видалено`,
  async back() {
    const added = (await addChecklistItem(task, text)).checklist?.at(-1)
    if (done && added) await tickChecklistItem(task, added, true)
  },
})
