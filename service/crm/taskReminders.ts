import { dotted } from '@/core/format'
import { alertSeller } from '../automations/alerts'
import { kyivClock, shownDay } from '../core/days'
import type { Due } from '../core/due'
import type { Store } from '../core/facts'
import { isTaskSeen, linkedLabel, type TaskFacts } from './taskFacts'

const AHEAD_MS = 10 * 60_000

const reminderText = (store: Store, task: TaskFacts, due: string) =>
  dotted(
    `Нагадування: ${task.title}`,
    linkedLabel(store, task),
    `термін ${shownDay(due)} о ${kyivClock(due)} за Києвом`,
  )

/** One message, to Telegram and the phones, for each due time, ten minutes before it. */
export const remindOfTasks: Due = ({ store, now }) => {
  for (const task of store.task.where('awaits_reminder', true)) {
    if (!task.due_at || Date.parse(task.due_at) - now.getTime() > AHEAD_MS) continue
    store.task.put({ ...task, awaits_reminder: false })
    if (task.completed_at) continue
    alertSeller(
      store,
      {
        rights: ['tasks'],
        text: reminderText(store, task, task.due_at),
        opens: { type: 'task', task_id: task.id },
        isFor: (user) => isTaskSeen({ store, user }, task),
      },
      now.toISOString(),
    )
  }
}
