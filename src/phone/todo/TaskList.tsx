/*
 * Draws the task list with its tabs and the button for a new task. It keeps no state: the tasks,
 * the chosen tab and the counts come in as props, and taps go back out through the callbacks.
 * DoneBox, the tick box of a row, also serves the checklist in the task's card.
 */
import { Check, Phone, User } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { entryOf } from '@/core/collections'
import { dotted } from '@/core/format'
import { dialLink } from '@/crm/foundBuyer'
import { phoneToCallBack, type TaskRecord } from '@/crm/task'
import { PrimaryButton, StateNote, toneOf, Waiting } from '../controls'
import { haptic } from '../native'
import { Choice, tap } from '../screen_kit/pieces'
import { MOBILE_TASK_PRIORITY_BADGES, MOBILE_TASK_TABS, type TaskView } from '../vocab'
import { taskDueLabel } from './due'
import './todo.css'

interface RowProps {
  task: TaskRecord
  onToggle: (task: TaskRecord) => void
  onOpen: (task: TaskRecord) => void
}
/**
 * The row callbacks are taken once for the list and spread into each row.
 */
interface Props extends Omit<RowProps, 'task'> {
  /**
   * Null or undefined means not there yet and shows the waiting part; an empty array means that
   * there are no tasks and says so.
   */
  tasks: readonly TaskRecord[] | null | undefined
  tab: TaskView
  onTab: (tab: TaskView) => void
  counts?: Partial<Record<TaskView, number>> | null
  onAdd: () => void
  /** Stands in for the list while there is none; by default it says that it is on its way. */
  waiting?: ReactNode
}

export function TaskList({ tasks, tab, onTab, counts, onAdd, waiting = <Waiting />, ...row }: Props) {
  // A count of 3 is added to the label as "· 3", while zero or a missing count leaves the label
  // bare.
  const tabs = MOBILE_TASK_TABS.map(
    ([key, label]) => [key, counts?.[key] ? `${label} · ${counts[key]}` : label] as const,
  )
  return (
    <div className="pw-stack">
      <Choice label="Задачі" options={tabs} value={tab} onChange={onTab} />
      {!tasks && waiting}
      {tasks?.length === 0 && <StateNote>Задач нема</StateNote>}
      <div className="ph-stack">
        {tasks?.map((task) => (
          <MobileTaskRow key={task.id} task={task} {...row} />
        ))}
      </div>
      <PrimaryButton onClick={onAdd}>+ Нова задача</PrimaryButton>
    </div>
  )
}

function MobileTaskRow({ task, onToggle, onOpen }: RowProps) {
  const due = taskDueLabel(task.due_at)
  // May be missing for a priority that has no badge; the row then draws no pill for it.
  const badge = entryOf(MOBILE_TASK_PRIORITY_BADGES, task.priority)
  // A set completion time is what makes a task done. Where it is passed as data-done, false
  // becomes undefined, since React would write the attribute out as "false" and a style that asks
  // for its presence would match.
  const isDone = Boolean(task.completed_at)
  // Shown in the text and, when there is one, as a link too. The link stands beside the button
  // rather than inside it, so that a call does not open the card as well.
  const phone = phoneToCallBack(task)
  return (
    <div className="ph-row pw-task" data-done={isDone || undefined}>
      <DoneBox label={task.title} isDone={isDone} onChange={tap(() => onToggle(task))} />
      <button type="button" className="pw-caption" onClick={() => onOpen(task)}>
        <b>{task.title}</b>
        {(task.linked_label || phone) && <small>{dotted(task.linked_label, phone)}</small>}
        <span className="pw-task-chips">
          {due && (
            <span className="ph-pill" data-tone={due.overdue ? 'red' : 'accent'}>
              {due.label}
            </span>
          )}
          {badge && (
            <span className="ph-pill" style={toneOf(badge.colour)}>
              {badge.label}
            </span>
          )}
          {Boolean(task.checklist_total) && (
            <small>
              ☑ {task.checklist_done}/{task.checklist_total}
            </small>
          )}
          {task.assignee_label && (
            <small className="pw-task-who">
              <User size={12} aria-label="Виконує" /> {task.assignee_label}
            </small>
          )}
        </span>
      </button>
      {phone && (
        <a
          className="ph-glass pw-task-call"
          href={dialLink(phone)}
          aria-label={`Подзвонити ${phone}`}
          onClick={() => haptic()}
        >
          <Phone size={18} aria-hidden="true" />
        </a>
      )}
    </div>
  )
}

/**
 * The box is controlled: it shows isDone, and a tap changes nothing until the owner passes a new
 * value. The other props are spread last, so onChange and disabled reach the input itself. The
 * label holds no text, hence the aria-label.
 */
export const DoneBox = ({ label, isDone, ...input }: { label: string; isDone: boolean } & ComponentProps<'input'>) => (
  <label className="pw-done">
    <input type="checkbox" aria-label={label} checked={isDone} {...input} />
    {isDone && <Check size={15} strokeWidth={3} />}
  </label>
)
