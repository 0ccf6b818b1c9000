/*
 * Lists the steps of a task and lets them be ticked, removed and added. The steps come from a read
 * of the whole task, with the given task standing in until that arrives. Ticks go through
 * useChoices, adding and removing through useWrite, and the errors of both share one note.
 */
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useChoices } from '@/core/api/useChoices'
import { useWrite } from '@/core/api/useWrite'
import { leftAfterSending } from '@/core/draftText'
import type { ChecklistItemRecord, TaskRecord } from '@/crm/task'
import { addChecklistItem, removeChecklistItem, stepBack, tickChecklistItem, useTask } from '@/crm/taskData'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Waiting } from '../controls'
import { IconButton, RemoveButton, TextInput } from '../screen_kit/pieces'
import { DoneBox } from './TaskList'

/** The list, from which the card opens, may only count the steps. */
export function TaskChecklist({ task }: { task: TaskRecord }) {
  const read = useTask(task.id)
  const { checklist } = read.data ?? task
  const [text, setText] = useState('')
  const { write, isRunning, error } = useWrite()
  const ticks = useChoices()

  async function add(event: React.SyntheticEvent) {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault()
    if (!text.trim()) return
    await write(
      async () => {
        // Caught here, a failure is told by the alert and not by the note below. The text is cut
        // only after success, so a failed step can be sent again.
        try {
          await addChecklistItem(task.id, text.trim())
          // The next one may have been begun behind it.
          setText((now) => leftAfterSending(now, text.trim()))
        } catch (problem) {
          alert(`Не вдалось додати: ${errorText(problem)}`)
        }
      },
      { key: 'add' },
    )
  }

  function itemRow(item: ChecklistItemRecord) {
    // Built from both ids, such as step:7:3, so each step has its own choice and only its own box
    // is disabled while it is saved.
    const tick = `step:${task.id}:${item.id}`
    const isDone = ticks.shown(tick, item.done)
    return (
      <div key={item.id} className="pw-line pw-task-item" data-done={isDone || undefined}>
        <DoneBox
          label={item.text}
          isDone={isDone}
          disabled={ticks.isSaving(tick)}
          onChange={() => ticks.choose(tick, !isDone, (done) => tickChecklistItem(task.id, item, done))}
        />
        <span className="ph-grow">{item.text}</span>
        <RemoveButton
          label={`Прибрати: ${item.text}`}
          onClick={() =>
            write(() => removeChecklistItem(task.id, item), { key: item.id, undo: () => stepBack(task.id, item) })
          }
        />
      </div>
    )
  }

  // The waiting note needs a total above zero and no steps from either source; a task that counts
  // none just shows the empty list.
  return (
    <section className="ph-stack">
      <h3 className="ph-label">Чекліст</h3>
      <div>{checklist?.map(itemRow)}</div>
      {!read.data && !checklist && Boolean(task.checklist_total) && (
        <Waiting error={read.error} onRetry={read.mutate} />
      )}
      <ErrorNote error={error ?? ticks.error} />
      <form className="pw-line" onSubmit={add}>
        <TextInput placeholder="Додати пункт…" value={text} onChange={setText} />
        <IconButton type="submit" label="Додати пункт" disabled={!text.trim() || isRunning('add')}>
          <Plus size={18} />
        </IconButton>
      </form>
    </section>
  )
}
