/*
 * Shows one task in a sheet where its title, description, priority and day can be edited, along
 * with its call link, order and checklist. The form holds plain field values, which valuesOf turns
 * into what is saved. The save button appears when those differ from the values the card began
 * with. Saving and deleting share one useWrite under separate keys.
 */
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { merged } from '@/core/merged'
import { useIsGone } from '@/core/useIsGone'
import type { TaskFields } from '@/crm/crmContract'
import { priorityOf, type TaskRecord } from '@/crm/task'
import { deleteTask, saveTask, TASK_FIELD_NAMES, taskAt, taskText } from '@/crm/taskData'
import { saveForm } from '@/ui_kit/saveForm'
import { BottomSheet } from '../BottomSheet'
import { PrimaryButton } from '../controls'
import { haptic } from '../native'
import { SmallButton, TextArea, TextInput } from '../screen_kit/pieces'
import { dueDay, dueToSave } from './due'
import { TaskCall } from './TaskCall'
import { TaskChecklist } from './TaskChecklist'
import { TaskOrder } from './TaskOrder'
import { TaskTerms } from './TaskTerms'

interface Props {
  task: TaskRecord
  onClose: () => void
  onChanged?: (task: TaskRecord) => void
  onDeleted?: (id: number) => void
}

/**
 * Inputs need a string, so a missing description becomes an empty one here, and valuesOf turns it
 * back into null. An untouched card therefore shows no change.
 */
const fieldsOf = ({ title, description, priority, due_at }: TaskRecord) => ({
  title,
  description: description ?? '',
  priority: priorityOf(priority),
  day: dueDay(due_at),
})
type Fields = ReturnType<typeof fieldsOf>
/**
 * The stored task is needed for its due time: with the day untouched, a reminder at 22:30 keeps
 * its hour instead of getting the default one.
 */
const valuesOf = ({ title, description, priority, day }: Fields, stored: TaskRecord): TaskFields => ({
  title: title.trim(),
  description: description.trim() || null,
  priority,
  due_at: dueToSave(day, stored.due_at),
})

/** Another task is another card: what was typed for one is never saved into the next. */
export const TaskCard = (props: Props) => <OneTask key={props.task.id} {...props} />

function OneTask({ task, onClose, onChanged, onDeleted }: Props) {
  /** What the fields began with. */
  const [opened, setOpened] = useState(task)
  // Read once, when the card opens: a newer task from the parent with the same id does not
  // overwrite what is being typed.
  const [fields, setFields] = useState(() => fieldsOf(task))
  const change = (changed: Partial<Fields>) => setFields({ ...fields, ...changed })
  const { write, isRunning } = useWrite()
  const isGone = useIsGone()
  // The stored task takes the same road as the typed fields, so a space added after the title is
  // no change. It also gives both objects the same key order, which the comparison of their JSON
  // relies on.
  const stored = valuesOf(fieldsOf(opened), opened)
  const values = valuesOf(fields, opened)
  const isChanged = JSON.stringify(values) !== JSON.stringify(stored)

  async function save() {
    try {
      const form = { opened: stored, typed: values, names: TASK_FIELD_NAMES, textOf: taskText }
      // The fields in this callback are those that saveForm hands over, not the state of the card.
      const { whole } = await saveForm(taskAt(task.id), form, (fields) => saveTask(task.id, fields))
      const saved = { ...opened, ...whole }
      onChanged?.(saved)
      // The saved task becomes the new starting point, so the save button goes away unless more
      // was typed during the save.
      setOpened(saved)
      // With what a colleague has changed meanwhile, and what is typed since.
      setFields((later) => merged(fields, later, fieldsOf(saved)).value)
    } catch (problem) {
      // The starting point is not moved on a failure, so the typed fields still count as changed
      // and can be saved again.
      alert(`Не вдалось зберегти: ${errorText(problem)}`)
    }
  }
  async function remove() {
    if (!confirm('Видалити задачу?')) return
    try {
      await deleteTask(task.id)
    } catch (problem) {
      return alert(`Не вдалось видалити: ${errorText(problem)}`)
    }
    haptic()
    onDeleted?.(task.id)
    // The parent hears of the deletion in either case, but a card that went away meanwhile must
    // not call for a close again.
    if (!isGone.current) onClose()
  }

  const removeButton = (
    <SmallButton
      data-tone="red"
      data-no-drag
      disabled={isRunning('remove')}
      onClick={() => write(remove, { key: 'remove' })}
    >
      Видалити
    </SmallButton>
  )
  return (
    <BottomSheet title="Задача" actions={removeButton} onClose={onClose} isBusy={isRunning('save')} isDirty={isChanged}>
      <div className="pw-stack">
        <TaskCall task={task} />
        <TaskOrder task={task} />
        <div className="pw-stack" data-kept>
          <TextInput aria-label="Назва задачі" value={fields.title} onChange={(title) => change({ title })} />
          <TextArea
            placeholder="Опис (опц.)"
            rows={3}
            value={fields.description}
            onChange={(description) => change({ description })}
          />
          <TaskTerms {...fields} onChange={change} />
        </div>
        {isChanged && (
          <PrimaryButton
            disabled={!values.title}
            isBusy={isRunning('save')}
            busyLabel="Зберігаю…"
            onClick={() => write(save, { key: 'save' })}
          >
            Зберегти зміни
          </PrimaryButton>
        )}
        <TaskChecklist task={task} />
      </div>
    </BottomSheet>
  )
}
