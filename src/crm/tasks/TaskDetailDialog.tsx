/*
 * Shows one task in a dialog that switches between a reading view and an edit form. The task is
 * read by id, and both faces are drawn from that one read, so the heading, the marks and the
 * form's starting values agree. A save goes from the form through the shared write hook, whose
 * busy flag also reaches the dialog. The dialog goes back to reading only after a successful save
 * or a cancel.
 */
import { Clock, ListChecks } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { parseServerDate } from '@/core/time'
import { Dialog } from '@/ui_kit/Dialog'
import { Loaded } from '@/ui_kit/Loaded'
import { Pill } from '@/ui_kit/Pill'
import { saveForm } from '@/ui_kit/saveForm'
import { alerting } from '../alerting'
import type { TaskFields } from '../crmContract'
import { ViewFooter } from '../EditForm'
import type { TaskRecord } from '../task'
import { saveTask, TASK_FIELD_NAMES, taskAt, taskText, useTask } from '../taskData'
import { TaskEditForm } from './TaskEditForm'
import { PriorityPill, TaskTies } from './TaskMarks'
import { Checklist, Subtasks } from './TaskSteps'

const DUE_FORM = { day: '2-digit', month: '2-digit', year: 'numeric', hour: '2-digit', minute: '2-digit' } as const

export default function TaskDetailDialog({ taskId, onClose }: { taskId: number; onClose: () => void }) {
  // Everything below draws from this read; until its data is there, the title falls back to a
  // general word.
  const read = useTask(taskId)
  const [isEditing, setEditing] = useState(false)
  const { write, isBusy } = useWrite()

  // Gets both what was typed and what the form began with, so that saveForm has the two to compare
  // by field name.
  async function save(typed: TaskFields, opened: TaskFields) {
    const form = { opened, typed, names: TASK_FIELD_NAMES, textOf: taskText }
    // Wrapped in a function so that nothing is sent before write calls it.
    const saving = () => saveForm(taskAt(taskId), form, (task) => saveTask(taskId, task))
    // A falsy result leaves the form open with the typed text still in it.
    if (await write(() => alerting('Помилка збереження', saving()))) setEditing(false)
  }

  return (
    <Dialog
      icon={ListChecks}
      title={isEditing ? 'Редагування' : read.data?.title || 'Задача'}
      subtitle={!isEditing && read.data?.parent_task_id ? 'Підзавдання' : undefined}
      maxWidth={680}
      isBusy={isBusy}
      onClose={onClose}
    >
      {(close) => (
        <Loaded read={read}>
          {(task) =>
            isEditing ? (
              <TaskEditForm task={task} isBusy={isBusy} onSave={save} onCancel={() => setEditing(false)} />
            ) : (
              <>
                <TaskView task={task} />
                <ViewFooter onEdit={() => setEditing(true)} onClose={close} />
              </>
            )
          }
        </Loaded>
      )}
    </Dialog>
  )
}

function TaskView({ task }: { task: TaskRecord }) {
  // Without a due time this is empty and the clock pill is left out.
  const due = parseServerDate(task.due_at)
  return (
    <div className="lg-body crm-body">
      {task.description && <p className="crm-text">{task.description}</p>}
      <div className="crm-row task-marks">
        {due && (
          <Pill>
            <Clock size={12} aria-hidden="true" />
            {due.toLocaleString('uk-UA', DUE_FORM)}
          </Pill>
        )}
        <PriorityPill task={task} />
        <TaskTies task={task} />
        {task.completed_at && <Pill tone="positive">Виконано</Pill>}
      </div>
      <Checklist task={task} />
      {!task.parent_task_id && <Subtasks task={task} />}
    </div>
  )
}
