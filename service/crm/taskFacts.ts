import { isKeptToShops, mayUseShop } from '@/core/access'
import { fullName } from '@/core/format'
import {
  type ChecklistItemRecord,
  MISSED_CALL_MARK,
  type TaskLink,
  type TaskPriority,
  type TaskRecord,
} from '@/crm/task'
import type { AccountFacts } from '../core/accounts'
import { kyivClock, shownDay } from '../core/days'
import { emit, isReplaying } from '../core/events'
import { commonBeside, type Store } from '../core/facts'
import type { RouteCall } from '../core/route'
import { seenOrdersOf } from '../orders/orderIndex'
import { customerByPhone } from './customerFacts'

export interface TaskFacts extends TaskLink {
  id: number
  title: string
  description: string | null
  priority: TaskPriority
  due_at: string | null
  created_at: string
  completed_at: string | null
  checklist: ChecklistItemRecord[]
  parent_task_id: number | null
  /** The account of the person who does it. */
  assignee_id: number | null
  /** The account of the person who has set it; none where that was the system. */
  author_id?: number
  /** Its due time has not been reminded of yet. */
  awaits_reminder: boolean
  /** Of a task that a missed call has made: the caller's number, "+380…". */
  missed_phone: string | null
  /** The key of the order that an automation has set it for: another one may have the same number. */
  order?: number
}

declare module '../core/facts' {
  interface Facts {
    task: TaskFacts
    /** Counts the items of all checklists; holds no records. */
    checklistItem: { id: number }
  }
}
declare module '../core/events' {
  interface Events {
    'task.made': { task: TaskFacts }
  }
}

export type NewTask = Pick<TaskFacts, 'title'> & Partial<Omit<TaskFacts, 'id' | 'created_at' | 'awaits_reminder'>>

type Viewer = Pick<RouteCall, 'store' | 'user'>

/** Whether a task is about nobody, or about a buyer, a caller or an order of a ФОП that is open to this person. */
function isAboutOpenShop({ store, user }: Viewer, task: TaskFacts): boolean {
  const isOpen = ({ shop_id }: { shop_id: number }) => mayUseShop(user, shop_id)
  const { linked_type, linked_id, missed_phone, order } = task
  if (missed_phone && store.call.where('phone', missed_phone).some(isOpen)) return true
  if (linked_type === 'customer') return seenOrdersOf(store, user, Number(linked_id)).length > 0
  if (linked_type !== 'order') return !missed_phone
  return store.order.where('order_id', String(linked_id)).some((one) => isOpen(one) && one.id === (order ?? one.id))
}

/** Who is kept to some ФОПи sees of the others' tasks only what he has set or is to do himself. */
export function isTaskSeen(viewer: Viewer, task: TaskFacts): boolean {
  const { store, user } = viewer
  if (!isKeptToShops(user) || [task.assignee_id, task.author_id].includes(user.id)) return true
  const parent = store.task.get(task.parent_task_id ?? 0)
  return isAboutOpenShop(viewer, task) && (!parent || isTaskSeen(viewer, parent))
}

const isAhead = (due_at: string | null | undefined, at: string) => Boolean(due_at && due_at > at)

/** Every task is made here, whoever asks: a person, a missed call, an automation. */
export function makeTask(store: Store, known: NewTask, at: string): TaskFacts {
  const task = store.task.put({
    description: null,
    priority: 'normal',
    due_at: null,
    completed_at: null,
    checklist: [],
    parent_task_id: null,
    assignee_id: null,
    linked_type: null,
    linked_id: null,
    linked_label: null,
    missed_phone: null,
    ...known,
    id: store.task.nextId(),
    created_at: at,
    awaits_reminder: isAhead(known.due_at, at) && !isReplaying(store),
  })
  emit(store, 'task.made', { task }, at)
  return task
}

/** A new due time gets a reminder of its own. */
export const withDueTime = (task: TaskFacts, due_at: string | null, at: string): TaskFacts =>
  due_at === task.due_at ? task : { ...task, due_at, awaits_reminder: isAhead(due_at, at) }

export const withCompletion = (task: TaskFacts, isDone: boolean, at: string): TaskFacts => ({
  ...task,
  completed_at: isDone ? (task.completed_at ?? at) : null,
})

const openCallBacks = (store: Store, phone: string) =>
  store.task.where('missed_phone', phone).filter((task) => !task.completed_at)

/** A call from this number ("+380…") was missed. However often it rings, one task asks to call it back. */
export function askToCallBack(store: Store, phone: string, at: string): TaskFacts {
  const [open] = openCallBacks(store, phone)
  if (open) return open
  const buyer = customerByPhone(store, phone)
  const name = buyer && fullName(buyer.first_name, buyer.last_name)
  const link = buyer && ({ linked_type: 'customer', linked_id: buyer.id, linked_label: name || phone } as const)
  const description = MISSED_CALL_MARK + phone
  return makeTask(
    store,
    { title: 'Передзвонити', description, priority: 'high', due_at: at, missed_phone: phone, ...link },
    at,
  )
}

/** Somebody has called this number back, and nobody has answered: who does the task learns of it. */
export function noteTry(store: Store, phone: string, at: string) {
  for (const task of openCallBacks(store, phone)) {
    const tried = `дзвонили ${shownDay(at)} о ${kyivClock(at)}, без відповіді`
    store.task.put({ ...task, description: [task.description, tried].filter(Boolean).join('\n') })
  }
}
/** Somebody has talked with this number. */
export function closeCallBack(store: Store, phone: string, at: string) {
  for (const task of openCallBacks(store, phone)) store.task.put(withCompletion(task, true, at))
}

export const personLabel = ({ full_name, email }: Pick<AccountFacts, 'full_name' | 'email'>) => full_name || email

export function assigneeLabel(store: Store, account: number | null): string | null {
  const person = account === null ? undefined : commonBeside(store).account.get(account)
  return person ? personLabel(person) : null
}

/** Whom or what it is about. A buyer has his present name: a slip at the first call may have been corrected since. */
export function linkedLabel(store: Store, { linked_type, linked_id, linked_label }: TaskFacts): string | null {
  const buyer = linked_type === 'customer' ? store.customer.get(Number(linked_id)) : undefined
  return (buyer && fullName(buyer.first_name, buyer.last_name)) || linked_label
}

export function taskRecord(store: Store, task: TaskFacts): TaskRecord {
  const {
    awaits_reminder: _reminder,
    missed_phone: _phone,
    order: _order,
    author_id: _author,
    assignee_id,
    ...told
  } = task
  return {
    ...told,
    linked_label: linkedLabel(store, task),
    checklist_total: task.checklist.length,
    checklist_done: task.checklist.filter(({ done }) => done).length,
    subtask_count: store.task.where('parent_task_id', task.id).length,
    assignee_label: assigneeLabel(store, assignee_id),
  }
}

export function taskDetail(viewer: Viewer, task: TaskFacts): TaskRecord {
  const { store } = viewer
  if (task.parent_task_id !== null) return taskRecord(store, task)
  const subtasks = store.task
    .where('parent_task_id', task.id)
    .filter((subtask) => isTaskSeen(viewer, subtask))
    .toSorted((one, other) => one.id - other.id)
  return { ...taskRecord(store, task), subtasks: subtasks.map((subtask) => taskRecord(store, subtask)) }
}
