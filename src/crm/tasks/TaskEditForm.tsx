/*
 * Edits the title, description, due time and priority of one task. The fields live in local state
 * filled from the task at mounting, and nothing leaves the form until it is saved. The save then
 * hands over the cleaned values together with the starting ones.
 */
import { useState } from 'react'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { DateField } from '@/ui_kit/DateField'
import { Field, FieldRow, SelectField, TextField } from '@/ui_kit/Field'
import type { TaskFields } from '../crmContract'
import { EditForm } from '../EditForm'
import { DescriptionField } from '../MentionTextarea'
import { dueFromField, dueToField, priorityOf, TASK_PRIORITY_OPTIONS, type TaskRecord } from '../task'
import { taskFieldsOf } from '../taskData'

interface Props {
  task: TaskRecord
  isBusy: boolean
  /** Gets what the form began with too. */
  onSave: (typed: TaskFields, opened: TaskFields) => void
  onCancel: () => void
}

export function TaskEditForm({ task, isBusy, onSave, onCancel }: Props) {
  // Taken once, at mounting: if the task is read again while the form is open, the starting values
  // stay those the user began from.
  const [opened] = useState(() => taskFieldsOf(task))
  const [title, setTitle] = useState(task.title)
  // A text field needs a string, so null becomes empty here and turns back into null at saving.
  const [description, setDescription] = useState(task.description ?? '')
  const [due, setDue] = useState(dueToField(task.due_at))
  const [priority, setPriority] = useState(priorityOf(task.priority))

  // Spaces around the texts are cut: "  Call  " is saved as "Call", and a description of spaces
  // alone as null. The due time is worked out with the one the form opened with at hand.
  const save = () =>
    onSave(
      {
        title: title.trim(),
        description: description.trim() || null,
        priority,
        due_at: dueFromField(due, opened.due_at),
      },
      opened,
    )

  // A title of spaces alone counts as empty and cannot be saved.
  return (
    <EditForm canSave={title.trim() !== ''} isBusy={isBusy} onSave={save} onCancel={onCancel}>
      <TextField label="Заголовок" maxLength={500} autoFocus={!NO_AUTO_KEYBOARD} value={title} onChange={setTitle} />
      <DescriptionField
        rows={4}
        maxLength={5000}
        placeholder="Напр. @Олена передзвони покупцю й уточни відділення"
        value={description}
        onChange={setDescription}
      />
      <FieldRow>
        <Field label="Дедлайн">
          {(control) => <DateField {...control} hasTime emptyText="не вказано" value={due} onChange={setDue} />}
        </Field>
        <SelectField
          label="Пріоритет"
          options={TASK_PRIORITY_OPTIONS}
          value={priority}
          onChange={(chosen) => setPriority(priorityOf(chosen))}
        />
      </FieldRow>
    </EditForm>
  )
}
