import { z } from 'zod'
import { TASK_PRIORITY_KEYS, type TaskCountsRecord, type TeamMentionRecord } from '@/crm/task'
import { addDays, dayStart, kyivClock, kyivDay, kyivHour } from '../core/days'
import { field } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import {
  isTaskSeen,
  makeTask,
  personLabel,
  type TaskFacts,
  taskDetail,
  taskRecord,
  withCompletion,
  withDueTime,
} from './taskFacts'

const TITLE = field.filled(500, 'Опиши задачу')
const DESCRIPTION = field.maybe(field.text(5_000))
const PRIORITY = field.oneOf(TASK_PRIORITY_KEYS).optional()
const DUE = field.maybe(z.union([field.day(), field.time()], 'Некоректний час'))
const MOST_CHECKLIST_ITEMS = 200
const DUE_FILTERS = ['overdue', 'today', 'week'] as const

/**
 * The phone names a day only: that is nine in the morning, or the next full hour once nine has passed, unless the task is
 * due on that day already.
 */
function dueTime(asked: string | null, now: Date, stored: string | null = null): string | null {
  if (asked === null || asked.includes('T')) return asked
  if (stored && kyivDay(stored) === asked) return stored
  const nextHour = asked === kyivDay(now) ? Number.parseInt(kyivClock(now), 10) + 1 : 0
  return kyivHour(asked, Math.min(23, Math.max(9, nextHour)))
}

/**
 * The list's filters and the counts ask the same tests. A week is today and the six days after it. What was due earlier
 * today is overdue and nothing else: the phone adds the two counts up.
 */
function dueTests(now: Date): Record<(typeof DUE_FILTERS)[number], (task: TaskFacts) => boolean> {
  const today = kyivDay(now)
  const between = (from: string, until: string) => (task: TaskFacts) =>
    task.due_at !== null && task.due_at >= from && task.due_at < until
  return {
    overdue: between('', now.toISOString()),
    today: between(now.toISOString(), dayStart(addDays(today, 1))),
    week: between(now.toISOString(), dayStart(addDays(today, 7))),
  }
}

/** Open tasks by their due time, those without one after them; then the done ones, the latest first. */
function inListOrder(one: TaskFacts, other: TaskFacts): number {
  if (one.completed_at && other.completed_at) return other.completed_at.localeCompare(one.completed_at)
  if (one.completed_at || other.completed_at) return one.completed_at ? 1 : -1
  if (one.due_at === other.due_at) return other.id - one.id
  if (!one.due_at || !other.due_at) return one.due_at ? -1 : 1
  return one.due_at.localeCompare(other.due_at)
}

type TaskCall = Pick<RouteCall, 'store' | 'user' | 'params'>
function askedTask(call: TaskCall, id: unknown = call.params.id): TaskFacts {
  const task = call.store.task.get(Number(id))
  return task && isTaskSeen(call, task) ? task : refuse(404, 'Задачу не знайдено')
}

function changeChecklist(call: TaskCall, change: (items: TaskFacts['checklist']) => TaskFacts['checklist']) {
  const task = askedTask(call)
  return taskDetail(call, call.store.task.put({ ...task, checklist: change(task.checklist) }))
}

export default [
  route('GET /api/tasks/counts', { right: 'tasks' }, (call): TaskCountsRecord => {
    const open = call.store.task.where('completed_at', null).filter((task) => isTaskSeen(call, task))
    const { overdue, today, week } = dueTests(call.now)
    return {
      open: open.length,
      overdue: open.filter(overdue).length,
      today: open.filter(today).length,
      week: open.filter(week).length,
    }
  }),

  route(
    'GET /api/tasks',
    {
      right: 'tasks',
      query: {
        status: field.oneOf(['open', 'done', 'all']).default('open'),
        due: field.oneOf(DUE_FILTERS).optional(),
        include_subtasks: field.flag().default(false),
        limit: field.whole(1, 10_000).optional(),
      },
    },
    (call) => {
      const { store, query } = call
      const isDue = query.due ? dueTests(call.now)[query.due] : () => true
      const tasks = store.task
        .all()
        .filter((task) => query.status === 'all' || Boolean(task.completed_at) === (query.status === 'done'))
        .filter((task) => isDue(task) && (query.include_subtasks || task.parent_task_id === null))
        .filter((task) => isTaskSeen(call, task))
        .sort(inListOrder)
      return { items: tasks.slice(0, query.limit).map((task) => taskRecord(store, task)) }
    },
  ),

  route(
    'POST /api/tasks',
    {
      // A task about a buyer is made wherever the buyer is looked at.
      right: ['tasks', 'orders', 'customers', 'calls'],
      body: {
        title: TITLE,
        description: DESCRIPTION,
        priority: PRIORITY,
        due_at: DUE,
        parent_task_id: field.maybe(field.id()),
        linked_type: field.maybe(field.oneOf(['customer', 'order'])),
        linked_id: field.maybe(field.text(100)),
        linked_label: field.maybe(field.text(300)),
      },
    },
    (call) => {
      const { store, user, body, now, at } = call
      const { title, parent_task_id = null, linked_type = null, linked_id = null } = body
      if (parent_task_id !== null) {
        call.need('tasks')
        const parent = askedTask(call, parent_task_id)
        if (parent.parent_task_id !== null) refuse(422, 'Підзавдання не може мати власних підзавдань')
      }
      const buyer = linked_type === 'customer' ? store.customer.get(Number(linked_id)) : null
      if (buyer === undefined) refuse(404, 'Покупця не знайдено')
      const known = {
        title,
        description: body.description || null,
        priority: body.priority ?? 'normal',
        due_at: dueTime(body.due_at ?? null, now),
        parent_task_id,
        linked_type,
        linked_id: buyer?.id ?? linked_id,
        linked_label: body.linked_label ?? null,
        author_id: user.id,
      }
      return taskDetail(call, makeTask(store, known, at))
    },
  ),

  route('GET /api/tasks/:id', { right: 'tasks' }, (call) => taskDetail(call, askedTask(call))),

  route(
    'PATCH /api/tasks/:id',
    {
      right: 'tasks',
      body: {
        title: TITLE.optional(),
        description: DESCRIPTION,
        priority: PRIORITY,
        due_at: DUE,
        completed: field.flag().optional(),
      },
    },
    (call) => {
      const { store, body, at } = call
      let task = askedTask(call)
      task = { ...task, title: body.title ?? task.title, priority: body.priority ?? task.priority }
      if (body.description !== undefined) task = { ...task, description: body.description || null }
      if (body.due_at !== undefined) task = withDueTime(task, dueTime(body.due_at, call.now, task.due_at), at)
      if (body.completed !== undefined) task = withCompletion(task, body.completed, at)
      return taskDetail(call, store.task.put(task))
    },
  ),

  route('DELETE /api/tasks/:id', { right: 'tasks' }, (call) => {
    const task = askedTask(call)
    for (const { id } of [task, ...call.store.task.where('parent_task_id', task.id)]) call.store.task.remove(id)
  }),

  route('POST /api/tasks/:id/checklist/add', { right: 'tasks', body: { text: field.filled(500) } }, (call) =>
    changeChecklist(call, (items) => {
      if (items.length >= MOST_CHECKLIST_ITEMS) refuse(422, `У чеклісті може бути до ${MOST_CHECKLIST_ITEMS} пунктів`)
      return [...items, { id: call.store.checklistItem.nextId(), text: call.body.text, done: false }]
    }),
  ),

  route(
    'POST /api/tasks/:id/checklist/toggle',
    { right: 'tasks', body: { item_id: field.filled(100), done: field.flag() } },
    (call) =>
      changeChecklist(call, (items) => {
        const asked = items.find(({ id }) => String(id) === call.body.item_id) ?? refuse(404, 'Пункт не знайдено')
        return items.map((item) => (item === asked ? { ...item, done: call.body.done } : item))
      }),
  ),

  route('DELETE /api/tasks/:id/checklist/:item', { right: 'tasks' }, (call) =>
    changeChecklist(call, (items) => items.filter(({ id }) => String(id) !== call.params.item)),
  ),

  route('GET /api/team/mentions', { right: 'member' }, ({ common, user }) => ({
    items: common.account
      .where('owner', user.owner)
      .toSorted((one, other) => one.id - other.id)
      .map((person): TeamMentionRecord => ({ id: person.id, label: personLabel(person), is_owner: !person.is_sub })),
  })),
]
