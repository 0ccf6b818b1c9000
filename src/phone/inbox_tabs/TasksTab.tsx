import { completeTask } from '@/crm/taskData'
import { useTicks } from '@/crm/useTicks'
import { StateNote, Waiting } from '../controls'
import { usePhone } from '../main/phoneContext'
import { TaskList } from '../todo/TaskList'
import type { TaskView } from '../vocab'
import { MOST, useTasks } from './inboxData'

export function TasksTab({ view, onView }: { view: TaskView; onView: (view: TaskView) => void }) {
  const { sheets, counters } = usePhone()
  const { data, error, mutate } = useTasks(view)
  const { ticked, toggle } = useTicks(completeTask, { notice: 'Задачу не змінено' })
  return (
    <>
      <TaskList
        tasks={data && (data.items ?? []).map(ticked)}
        waiting={<Waiting error={error} onRetry={mutate} />}
        tab={view}
        onTab={onView}
        counts={counters.tasks}
        onToggle={toggle}
        onAdd={() => sheets.open('newTask', true)}
        onOpen={(task) => sheets.open('task', task)}
      />
      {data?.items.length === MOST && <StateNote>Це перші {MOST} задач. Решта — у Kordyx на компʼютері.</StateNote>}
    </>
  )
}
