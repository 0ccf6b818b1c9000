import { daysFrom } from '@/core/dayTexts'
import { HOUR } from '@/core/durations'
import { clockOf, localDay, parseServerDate } from '@/core/time'

export const TASK_PRIORITY_KEYS = ['low', 'normal', 'high'] as const
export type TaskPriority = (typeof TASK_PRIORITY_KEYS)[number]

export const TASK_PRIORITIES: Record<TaskPriority, { label: string; color: string }> = {
  low: { label: 'низький', color: 'var(--text-3)' },
  normal: { label: 'звичайний', color: 'var(--text-2)' },
  high: { label: 'високий', color: 'var(--negative)' },
}
export const TASK_PRIORITY_OPTIONS = [
  ['low', 'Низький'],
  ['normal', 'Звичайний'],
  ['high', 'Високий'],
] as const

/** What is not known counts as normal. */
export const priorityOf = (value: unknown): TaskPriority => TASK_PRIORITY_KEYS.find((key) => key === value) ?? 'normal'

export const TASK_PRESETS = [
  'Подзвонити',
  'Перевірити наявність товару',
  'Уточнити доставку',
  'Відправити повідомлення',
  'Запросити відгук',
  "Розв'язати претензію",
]

export interface ChecklistItemRecord {
  id: number | string
  text: string
  done: boolean
}

export interface TaskLink {
  linked_type: 'customer' | 'order' | null
  /** The buyer's id, or the order's number at its channel. */
  linked_id: number | string | null
  linked_label: string | null
}

export interface TaskRecord extends TaskLink {
  id: number
  title: string
  description: string | null
  priority: string
  due_at: string | null
  completed_at: string | null
  checklist?: ChecklistItemRecord[]
  checklist_total?: number
  checklist_done?: number
  /** Only in the answer about one task that is no subtask itself. */
  subtasks?: TaskRecord[]
  subtask_count?: number
  parent_task_id: number | null
  assignee_label: string | null
}

/** Open tasks. */
export interface TaskCountsRecord {
  open: number
  overdue: number
  today: number
  week: number
}

/**
 * Whether an open task is counted there. Days are the user's own, as due times are typed and shown by them. What was due earlier
 * today is overdue and nothing else: the phone adds the two counts up. A week is today and the six days after it.
 */
export function isDueIn(
  which: keyof TaskCountsRecord,
  { due_at }: Pick<TaskRecord, 'due_at'>,
  now = new Date(),
): boolean {
  if (which === 'open') return true
  const due = parseServerDate(due_at)
  if (!due) return false
  if (due < now) return which === 'overdue'
  return which !== 'overdue' && daysFrom(localDay(now), localDay(due)) < (which === 'today' ? 1 : 7)
}

export function countTasks(tasks: readonly TaskRecord[], now = new Date()): TaskCountsRecord {
  const open = tasks.filter(({ completed_at }) => !completed_at)
  const count = (which: keyof TaskCountsRecord) => open.filter((task) => isDueIn(which, task, now)).length
  return { open: open.length, overdue: count('overdue'), today: count('today'), week: count('week') }
}

export interface TeamMentionRecord {
  id: number
  label: string
  is_owner: boolean
}

export const MISSED_CALL_MARK = 'Пропущений дзвінок · '
const MISSED_PHONE = new RegExp(`${MISSED_CALL_MARK}(\\+\\d{10,13})`)

/** The number that an open task asks to call back. */
export const phoneToCallBack = (task: Pick<TaskRecord, 'description' | 'completed_at'>): string | null =>
  task.completed_at ? null : (MISSED_PHONE.exec(task.description ?? '')?.[1] ?? null)

export function taskDueLabel(dueAt: string | null | undefined, now = new Date()) {
  const due = parseServerDate(dueAt)
  if (!due) return null
  const left = due.getTime() - now.getTime()
  const [day, today, time] = [localDay(due), localDay(now), clockOf(due)]
  const days = daysFrom(today, day)
  const label = (text: string) => ({ text, overdue: left < 0, soon: days === 0 && left >= 0 && left < HOUR })

  if (days === 0) return label(`Сьогодні · ${time}`)
  if (days === 1) return label(`Завтра · ${time}`)
  if (days === -1) return label(`Вчора · ${time}`)
  if (days < 0) return label(`Прострочено ${-days} дн`)
  if (days < 7) return label(`Через ${days} дн · ${time}`)
  return label(`${due.toLocaleDateString('uk-UA', { day: 'numeric', month: 'short' })} · ${time}`)
}

/** When a new task for that day is due, as its field holds it: at nine, or at the next full hour once that has passed. */
export function usualDue(day: string, now = new Date()): string {
  const hour = day === localDay(now) ? Math.max(9, now.getHours() + 1) : 9
  return `${day}T${hour < 24 ? `${String(hour).padStart(2, '0')}:00` : '23:59'}`
}

/** A due time as a date-time field holds it: local, to the minute. */
export function dueToField(dueAt: string | null | undefined): string {
  const due = parseServerDate(dueAt)
  return due ? `${localDay(due)}T${clockOf(due)}` : ''
}

/**
 * What a date-time field means. Left untouched it stays the `stored` moment: the field knows neither its seconds, nor
 * which of the two equal hours of the night when the clocks go back.
 */
export function dueFromField(typed: string, stored?: string | null): string | null {
  const due = typed === dueToField(stored) ? parseServerDate(stored) : new Date(typed)
  return due && !Number.isNaN(due.getTime()) ? due.toISOString() : null
}

export interface TaskCustomer {
  id: number | null
  name: string | null
  phone: string | null
}

/** A task about a buyer is tied to the buyer; only failing that, to the order. */
export function taskLinkOf({ id, name, phone }: TaskCustomer, orderId?: string | number | null): TaskLink {
  if (id) return { linked_type: 'customer', linked_id: id, linked_label: name || phone || `#${id}` }
  if (!orderId) return { linked_type: null, linked_id: null, linked_label: name || null }
  return { linked_type: 'order', linked_id: orderId, linked_label: name ? `#${orderId} · ${name}` : `#${orderId}` }
}
