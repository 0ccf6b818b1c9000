import { Plus } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { leftAfterSending } from '@/core/draftText'
import type { ChecklistItemRecord, TaskRecord } from '@/crm/task'
import { addChecklistItem, removeChecklistItem, tickChecklistItem } from '@/crm/taskData'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { IconButton, RemoveButton, TextInput } from '../screen_kit/pieces'
import { DoneBox } from './TaskList'

export function TaskChecklist({ task, onChanged }: { task: TaskRecord; onChanged: (task: TaskRecord) => void }) {
  const [text, setText] = useState('')
  const { write, isRunning, error } = useWrite()

  async function add(event: React.SyntheticEvent) {
    event.preventDefault()
    if (!text.trim()) return
    await write(
      async () => {
        try {
          onChanged(await addChecklistItem(task.id, text.trim()))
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
    const [tick, remove] = [`tick:${item.id}`, `remove:${item.id}`]
    // A tick shows while it is on its way, and goes back by itself when it is refused.
    const isDone = item.done !== isRunning(tick)
    return (
      <div key={item.id} className="pw-line pw-task-item" data-done={isDone || undefined}>
        <DoneBox
          label={item.text}
          isDone={isDone}
          disabled={isRunning(tick)}
          onChange={() => write(() => tickChecklistItem(task.id, item, !item.done).then(onChanged), { key: tick })}
        />
        <span className="ph-grow">{item.text}</span>
        <RemoveButton
          label={`Прибрати: ${item.text}`}
          onClick={() => write(() => removeChecklistItem(task.id, item).then(onChanged), { key: remove })}
        />
      </div>
    )
  }

  return (
    <section className="ph-stack">
      <h3 className="ph-label">Чекліст</h3>
      <div>{task.checklist?.map(itemRow)}</div>
      <ErrorNote error={error} />
      <form className="pw-line" onSubmit={add}>
        <TextInput placeholder="Додати пункт…" value={text} onChange={setText} />
        <IconButton type="submit" label="Додати пункт" disabled={!text.trim() || isRunning('add')}>
          <Plus size={18} />
        </IconButton>
      </form>
    </section>
  )
}
