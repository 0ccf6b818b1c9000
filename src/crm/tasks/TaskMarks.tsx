import { User } from 'lucide-react'
import { Pill } from '@/ui_kit/Pill'
import { priorityOf, TASK_PRIORITIES, type TaskRecord } from '../task'

export function PriorityPill({ task }: { task: TaskRecord }) {
  const priority = priorityOf(task.priority)
  const { label, color } = TASK_PRIORITIES[priority]
  return priority === 'normal' ? null : <Pill color={color}>{label}</Pill>
}

/** Who does the task, and whom or what it is about. */
export const TaskTies = ({ task: { assignee_label, linked_type, linked_label } }: { task: TaskRecord }) => (
  <>
    {assignee_label && (
      <span className="task-mark" title={`Виконує: ${assignee_label}`}>
        <User size={12} aria-hidden="true" />
        {assignee_label}
      </span>
    )}
    {linked_label && (
      <span className="task-mark task-about" title={linked_type ? `${linked_type}: ${linked_label}` : linked_label}>
        · {linked_label}
      </span>
    )}
  </>
)
