import { useWrite } from '@/core/api/useWrite'
import { Waiting } from '../controls'
import { usePhone } from '../main/phoneContext'
import { TaskList } from '../todo/TaskList'
import type { TaskView } from '../vocab'
import { toggleTask, useTasks } from './inboxData'

export function TasksTab({ view, onView }: { view: TaskView; onView: (view: TaskView) => void }) {
  const { sheets, counters } = usePhone()
  const { data, error, mutate } = useTasks(view)
  const { write } = useWrite({ notice: 'Задачу не змінено' })
  return (
    <TaskList
      tasks={data && (data.items ?? [])}
      waiting={<Waiting error={error} onRetry={mutate} />}
      tab={view}
      onTab={onView}
      counts={counters.tasks}
      onToggle={(task) => write(() => toggleTask(task), { key: task.id })}
      onAdd={() => sheets.open('newTask', true)}
      onOpen={(task) => sheets.open('task', task)}
    />
  )
}
