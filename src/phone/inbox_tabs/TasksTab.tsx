import { isDueIn } from '@/crm/task'
import { completeTask } from '@/crm/taskData'
import { useTicks } from '@/crm/useTicks'
import { StateNote, Waiting } from '../controls'
import { usePhone } from '../main/phoneContext'
import { TaskList } from '../todo/TaskList'
import type { TaskView } from '../vocab'
import { MOST, useOpenTasks } from './inboxData'

export function TasksTab({ view, onView }: { view: TaskView; onView: (view: TaskView) => void }) {
  const { sheets, counters } = usePhone()
  const { data, error, mutate } = useOpenTasks()
  const tasks = data?.items.filter((task) => isDueIn(view, task))
  const { ticked, toggle } = useTicks(completeTask, { notice: 'Задачу не змінено' })
  return (
    <>
      <TaskList
        tasks={tasks?.slice(0, MOST).map(ticked)}
        waiting={<Waiting error={error} onRetry={mutate} />}
        tab={view}
        onTab={onView}
        counts={counters.tasks}
        onToggle={toggle}
        onAdd={() => sheets.open('newTask', true)}
        onOpen={(task) => sheets.open('task', task)}
      />
      {tasks && tasks.length > MOST && <StateNote>Це перші {MOST} задач. Решта — у Kordyx на компʼютері.</StateNote>}
    </>
  )
}
