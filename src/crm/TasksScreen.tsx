import { ListChecks } from 'lucide-react'
import { useRef, useState } from 'react'
import { NoChannelNote } from '@/automations/NoChannelNote'
import { useWrite } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { useIsMobile } from '@/core/useIsMobile'
import { useNow } from '@/core/useNow'
import { EmptyState } from '@/ui_kit/EmptyState'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Loaded } from '@/ui_kit/Loaded'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { ReservedPlace } from '@/ui_kit/ReservedPlace'
import { Screen, ScreenHeader, Toolbar } from '@/ui_kit/Screen'
import { useStillRows } from '@/ui_kit/useStillRows'
import { alerting } from './alerting'
import { countTasks, isDueIn, type TaskCountsRecord, type TaskRecord } from './task'
import { completeTask, deleteTask, useTasks } from './taskData'
import { TaskMonthCalendar } from './tasks/TaskMonthCalendar'
import { type QuickAddHandle, TaskQuickAddForm } from './tasks/TaskQuickAddForm'
import { TaskRow } from './tasks/TaskRow'
import { useTicks } from './useTicks'
import './crm.css'
import './tasks/tasks.css'

const taskDetailDialog = loadable(() => import('./tasks/TaskDetailDialog'))

const VIEWS = [
  ['list', 'Список'],
  ['month', 'Місяць'],
] as const

type TaskFilter = keyof TaskCountsRecord | 'done'
const counted = (label: string, count: number | undefined) => (count === undefined ? label : `${label} · ${count}`)
const filterOptions = (counts: TaskCountsRecord | undefined): [TaskFilter, string][] => [
  ['open', counted('Активні', counts?.open)],
  ['overdue', counted('Прострочені', counts?.overdue || undefined)],
  ['today', counted('Сьогодні', counts?.today)],
  ['week', counted('Тиждень', counts?.week)],
  ['done', 'Завершені'],
]

export default function TasksScreen() {
  const isMobile = useIsMobile()
  const [view, setView] = useState<'list' | 'month'>('month')
  const [filter, setFilter] = useState<TaskFilter>('open')
  const [openId, setOpenId] = useState<number | null>(null)
  const quickAdd = useRef<QuickAddHandle>(null)
  const open = useTasks('open').data?.items
  const tasks = useTasks(view === 'month' ? 'all' : filter === 'done' ? 'done' : 'open')
  const { write } = useWrite()
  const still = useStillRows(tasks.data)
  // The answers stay the same while a task comes due.
  useNow(60_000)
  const inFilter = (items: readonly TaskRecord[] = []) =>
    filter === 'done' ? items : items.filter((task) => isDueIn(filter, task))

  const { ticked, toggle } = useTicks((id, isDone) => alerting('Помилка', completeTask(id, isDone)))
  /** Nobody is asked there whether a press was meant: its whole name stands beside the way back. */
  function toggleInMonth(task: TaskRecord) {
    toggle(task)
    const completed_at = new Date().toISOString()
    if (!task.completed_at)
      showToast({
        ok: true,
        title: `Виконано: ${task.title}`,
        action: { label: 'Повернути', run: () => toggle({ ...task, completed_at }) },
      })
  }
  function remove(task: TaskRecord) {
    if (confirm(`Видалити задачу «${task.title}»?`))
      void write(() => alerting('Помилка', deleteTask(task.id)), { key: task.id })
  }

  const nothing = filter === 'done' ? 'Жодної завершеної задачі' : 'Тут чисто. Якщо щось важливе — додай задачу зверху.'
  return (
    <Screen>
      <ScreenHeader
        title="Задачі"
        subtitle={!isMobile && 'Нагадування про дзвінки, повернення, докупівлю — у Telegram за 10 хв до терміну.'}
      >
        <GlassSeg size="sm" ariaLabel="Вигляд" options={VIEWS} value={view} onChange={setView} />
      </ScreenHeader>
      {view === 'list' && (
        <Toolbar>
          <GlassSeg
            size="sm"
            ariaLabel="Стан"
            options={filterOptions(open && countTasks(open))}
            value={filter}
            onChange={setFilter}
          />
        </Toolbar>
      )}
      <TaskQuickAddForm ref={quickAdd} />
      <ReservedPlace name="tasks">
        {open?.some(({ due_at }) => due_at) && (
          <NoChannelNote text="Нагадування не прийдуть: не підключено ні Telegram, ні застосунок." />
        )}
      </ReservedPlace>
      {view === 'month' ? (
        <>
          {tasks.error && !tasks.data && (
            <ReadProblem tone="negative" onRetry={tasks.mutate}>
              Не вдалося завантажити задачі.
            </ReadProblem>
          )}
          <TaskMonthCalendar
            tasks={(tasks.data?.items ?? []).map(ticked)}
            onToggle={toggleInMonth}
            onPickDate={(day) => quickAdd.current?.prefill(day)}
          />
        </>
      ) : (
        <Loaded
          read={tasks}
          isEmpty={({ items }) => inFilter(items).length === 0}
          empty={<EmptyState icon={ListChecks} title={nothing} />}
        >
          {({ items }) => (
            <ul className="task-list" aria-label="Задачі" {...still}>
              {inFilter(items)
                .map(ticked)
                .map((task) => (
                  <TaskRow
                    key={task.id}
                    task={task}
                    onToggle={toggle}
                    onDelete={remove}
                    onOpen={({ id }) => setOpenId(id)}
                  />
                ))}
            </ul>
          )}
        </Loaded>
      )}
      {openId !== null && (
        <LazyPart key={openId} part={taskDetailDialog} taskId={openId} onClose={() => setOpenId(null)} />
      )}
    </Screen>
  )
}
