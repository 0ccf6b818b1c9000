/*
 * Lays tasks out on a month's grid of days, where a click on a day number asks for a new task on
 * that day. The month shown is local state; the tasks come from the parent and are grouped by
 * local day on each render. On a wide screen a task is a chip that toggles it, on a phone only a
 * mark without a click of its own. Days and months are compared as text, which works because they
 * are written year first with leading zeros.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { useState } from 'react'
import { formatDayMonth } from '@/core/dayTexts'
import { dotted } from '@/core/format'
import { localToday } from '@/core/time'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { IconButton } from '@/ui_kit/IconButton'
import { dueToField, priorityOf, type TaskRecord } from '../task'
import { monthGrid, monthTitle, shiftMonth, tasksByDay } from './monthGrid'
import './calendar.css'

interface Props {
  tasks: readonly TaskRecord[]
  onToggle: (task: TaskRecord) => void
  onPickDate: (day: string) => void
}

/**
 * Monday comes first because monthGrid starts its weeks there; the two have to change together.
 * Columns 5 and 6, counted from zero, are therefore the weekend that gets tinted.
 */
const WEEKDAYS = ['Пн', 'Вт', 'Ср', 'Чт', 'Пт', 'Сб', 'Нд']
/**
 * How many tasks a day shows before the rest fold into a "+N" mark.
 */
const SHOWN_A_DAY = 3

export function TaskMonthCalendar({ tasks, onToggle, onPickDate }: Props) {
  const isMobile = useIsMobile()
  const today = localToday()
  // Only the "YYYY-MM" part is kept: "2026-06-10" gives "2026-06".
  const [month, setMonth] = useState(today.slice(0, 7))
  // Holds one day at a time, so unfolding another folds the former. The empty start value equals
  // no day.
  const [unfolded, setUnfolded] = useState('')
  const byDay = tasksByDay(tasks)

  // Both arrows share this: by is -1 for the month before and 1 for the one after.
  const step = (by: number, label: string, Icon: typeof ChevronLeft) => (
    <IconButton icon={Icon} title={label} size={17} onClick={() => setMonth(shiftMonth(month, by))} />
  )

  return (
    <section className="kx-card task-month" aria-label="Календар задач">
      <header>
        <h2 aria-live="polite">{monthTitle(month)}</h2>
        {!isMobile && <span className="kx-hint">Натисни на день — нова задача на нього</span>}
        <Button title="Перейти на поточний місяць" onClick={() => setMonth(today.slice(0, 7))}>
          Сьогодні
        </Button>
        {step(-1, 'Попередній місяць', ChevronLeft)}
        {step(1, 'Наступний місяць', ChevronRight)}
      </header>
      <div className="task-month-grid">
        {WEEKDAYS.map((name) => (
          <span key={name} className="crm-caption">
            {name}
          </span>
        ))}
        {monthGrid(month).map((day, index) => {
          const own = byDay.get(day) ?? []
          // The grid runs over the edges of the month, so days of its neighbours appear too; they
          // are dimmed and tinted.
          const isOutside = !day.startsWith(month)
          const shown = day === unfolded ? own.length : SHOWN_A_DAY
          // With five tasks on a folded day this is 5 - 3 = 2, drawn as "+2". Unfolded it is 5 - 5
          // = 0, and with one task it is -2; neither draws a mark.
          const others = own.length - shown
          return (
            <div
              key={day}
              className="task-day"
              data-dim={isOutside || day < today || undefined}
              data-tinted={isOutside || index % 7 > 4 || undefined}
            >
              <button
                type="button"
                className="task-day-number"
                aria-label={`Нова задача на ${formatDayMonth(day)}`}
                aria-current={day === today ? 'date' : undefined}
                onClick={() => onPickDate(day)}
              >
                {Number(day.slice(8))}
              </button>
              <div className="task-day-tasks">
                {own
                  .slice(0, shown)
                  .map((task) =>
                    isMobile ? (
                      <i key={task.id} {...looksOf(task)} />
                    ) : (
                      <TaskChip key={task.id} task={task} onToggle={onToggle} />
                    ),
                  )}
                {others > 0 &&
                  (isMobile ? (
                    <small>+{others}</small>
                  ) : (
                    <button type="button" className="task-more" onClick={() => setUnfolded(day)}>
                      +{others} ще
                    </button>
                  ))}
              </div>
            </div>
          )
        })}
      </div>
    </section>
  )
}

/**
 * Shared by the chip and the phone's mark so that both are styled alike. An undefined value makes
 * React leave the attribute out, so a style rule can test for its mere presence.
 */
const looksOf = (task: TaskRecord) => ({
  'data-priority': priorityOf(task.priority),
  'data-done': Boolean(task.completed_at) || undefined,
})

function TaskChip({ task, onToggle }: { task: TaskRecord; onToggle: Props['onToggle'] }) {
  // The chip has room for the time and title only, so the description goes into the tooltip.
  const about = dotted(task.title, task.description)
  return (
    <button
      type="button"
      className="task-chip"
      {...looksOf(task)}
      aria-pressed={Boolean(task.completed_at)}
      title={`${about}\nКлік — позначити ${task.completed_at ? 'активною' : 'виконаною'}`}
      onClick={() => onToggle(task)}
    >
      <b>{dueToField(task.due_at).slice(-5)}</b> {task.title}
    </button>
  )
}
