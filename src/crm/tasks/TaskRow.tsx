/*
 * Draws one task as a row of the list, with its check, title, marks, call button and delete
 * button. It keeps no state: what it shows is worked out from the task on each render, and actions
 * go to the parent through the callbacks. The title and the strip of marks both open the task,
 * while the links among the marks stop their own clicks from doing so.
 */
import { ListChecks, X } from 'lucide-react'
import ClickToCallButton from '@/conversations/ClickToCallButton'
import { AnimatedCheck } from '@/ui_kit/AnimatedCheck'
import { IconButton } from '@/ui_kit/IconButton'
import { phoneToCallBack, type TaskRecord, taskDueLabel } from '../task'
import { PriorityPill, TaskTies } from './TaskMarks'

interface Props {
  task: TaskRecord
  onToggle: (task: TaskRecord) => void
  /**
   * Called at once on the click; the row itself asks for no confirmation.
   */
  onDelete: (task: TaskRecord) => void
  onOpen: (task: TaskRecord) => void
}

export function TaskRow({ task, onToggle, onDelete, onOpen }: Props) {
  // The counts may be missing from the record. Zero then hides their marks, and it keeps 0 of 0
  // from showing as a finished checklist, since that mark needs a total above zero. With 3 of 3
  // done it turns positive.
  const { title, description, checklist_done = 0, checklist_total = 0, subtask_count = 0 } = task
  // There is no separate flag: a task is done when it has a completion time.
  const isDone = Boolean(task.completed_at)
  // May be empty, hence the optional access below. The row is flagged overdue only while the task
  // is not done; in the mark's tone, overdue goes before soon.
  const due = taskDueLabel(task.due_at)
  // Without a number the whole call block is left out.
  const phone = phoneToCallBack(task)
  return (
    <li
      className="kx-card task-row"
      data-done={isDone || undefined}
      data-overdue={(due?.overdue && !isDone) || undefined}
    >
      <AnimatedCheck checked={isDone} title={`Виконано: ${title}`} onClick={() => onToggle(task)} />
      <div className="task-row-main">
        <button type="button" className="task-row-title" onClick={() => onOpen(task)}>
          {title}
        </button>
        {description && <p>{description}</p>}
        {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the title opens it by keyboard */}
        <div className="crm-row task-marks" onClick={() => onOpen(task)}>
          {due && (
            <span className="task-mark" data-tone={due.overdue ? 'negative' : due.soon ? 'warning' : undefined}>
              {due.text}
            </span>
          )}
          <PriorityPill task={task} />
          {checklist_total > 0 && (
            <span
              className="task-mark"
              data-tone={checklist_done === checklist_total ? 'positive' : undefined}
              title={`Чекліст: ${checklist_done} з ${checklist_total} виконано`}
            >
              <ListChecks size={12} aria-hidden="true" />
              {checklist_done}/{checklist_total}
            </span>
          )}
          {subtask_count > 0 && (
            <span className="task-mark" data-tone="accent" title={`Підзавдань: ${subtask_count}`}>
              ↳ {subtask_count}
            </span>
          )}
          <TaskTies task={task} />
        </div>
      </div>
      {phone && (
        <div className="task-row-call">
          <ClickToCallButton phone={phone} label="Передзвонити" />
        </div>
      )}
      <IconButton icon={X} title="Видалити" onClick={() => onDelete(task)} />
    </li>
  )
}
