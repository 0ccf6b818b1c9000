import { dotted, pluralUk } from '@/core/format'
import { type Alert, alertSeller } from '../automations/alerts'
import { byDay, listed } from '../automations/dayNews'
import { HOUR, kyivClock, later, shownDay } from '../core/days'
import type { Due } from '../core/due'
import type { Store } from '../core/facts'
import { isTaskSeen, linkedLabel, type TaskFacts } from './taskFacts'

const AHEAD_MS = 10 * 60_000

const reminderText = (store: Store, task: TaskFacts, due: string) =>
  dotted(task.title, linkedLabel(store, task), `термін ${shownDay(due)} о ${kyivClock(due)} за Києвом`)

/** One message, to Telegram and the phones, for each due time, ten minutes before it; what was missed comes by day, at once. */
export const remindOfTasks: Due = ({ store, now }) => {
  const at = now.toISOString()
  const missed: TaskFacts[] = []
  for (const task of store.task.where('awaits_reminder', true)) {
    if (!task.due_at || task.due_at > later(at, AHEAD_MS)) continue
    const isMissed = task.due_at < later(at, -HOUR) && !task.completed_at
    if (isMissed && byDay(at) > at) continue
    store.task.put({ ...task, awaits_reminder: false })
    if (isMissed) missed.push(task)
    else if (!task.completed_at) remind(store, [task], at)
  }
  if (missed.length > 0) remind(store, missed, at)
}

function remind(store: Store, tasks: readonly TaskFacts[], at: string) {
  const text: Alert['text'] = (user) => {
    const own = tasks.filter((task) => isTaskSeen({ store, user }, task))
    const texts = own.map((task) => reminderText(store, task, task.due_at ?? ''))
    if (texts.length < 2) return texts.map((one) => `Нагадування: ${one}`).join('')
    return `Прострочено ${texts.length} ${pluralUk(texts.length, 'задачу', 'задачі', 'задач')}:\n${listed(texts, '\n')}`
  }
  const [only] = tasks
  const opens = tasks.length === 1 && only ? ({ type: 'task', task_id: only.id } as const) : undefined
  alertSeller(store, { rights: ['tasks'], text, opens }, at)
}
