/*
 * Collects a title, a day and a priority, and creates a task from them. A failure in create is not
 * caught there but passes to useWrite, whose error is shown above the button, while the typed
 * fields stay as they are.
 */
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import type { TaskPriority, TaskRecord } from '@/crm/task'
import { createTask, rereadTasks } from '@/crm/taskData'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { BottomSheet } from '../BottomSheet'
import { PrimaryButton } from '../controls'
import { TextInput } from '../screen_kit/pieces'
import { dueToSave } from './due'
import { TaskTerms } from './TaskTerms'

export function NewTaskSheet({ onClose, onCreated }: { onClose: () => void; onCreated?: (task: TaskRecord) => void }) {
  const [title, setTitle] = useState('')
  // An empty day means that none is chosen. TaskTerms reports just the part that changed, so its
  // answer is spread over the other one.
  const [terms, setTerms] = useState({ day: '', priority: 'normal' as TaskPriority })
  const { write, isBusy, error } = useWrite({ staysBusy: true, reread: rereadTasks })

  async function create() {
    // No stored time is passed to dueToSave, as a new task has no earlier hour to keep.
    const task = await createTask({ title: title.trim(), due_at: dueToSave(terms.day), priority: terms.priority })
    onCreated?.(task)
  }
  return (
    <BottomSheet title="Нова задача" onClose={onClose} isBusy={isBusy}>
      <div className="pw-stack">
        <TextInput placeholder="Що зробити" autoFocus value={title} onChange={setTitle} />
        <TaskTerms {...terms} onChange={(changed) => setTerms({ ...terms, ...changed })} />
        <ErrorNote error={error} />
        <PrimaryButton
          disabled={!title.trim()}
          isBusy={isBusy}
          busyLabel="Створюю…"
          onClick={() => write(create, { onDone: onClose })}
        >
          Створити
        </PrimaryButton>
      </div>
    </BottomSheet>
  )
}
