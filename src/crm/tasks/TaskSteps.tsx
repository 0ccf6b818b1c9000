/*
 * Draws the two lists inside an open task: its checklist items and its subtasks. Both use the same
 * row and the same adding form, and differ in what they call to tick, remove and add. Ticks go
 * through a choice layer that supplies the state to show, while adding and removing go through the
 * list's own write. Each list has one place for errors, where a failed write goes before a failed
 * tick.
 */
import { Plus, X } from 'lucide-react'
import { type FormEvent, useRef } from 'react'
import { useChoices } from '@/core/api/useChoices'
import { useWrite, type Write } from '@/core/api/useWrite'
import { useKept } from '@/core/useKept'
import { AnimatedCheck } from '@/ui_kit/AnimatedCheck'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { IconButton } from '@/ui_kit/IconButton'
import type { ChecklistItemRecord, TaskRecord } from '../task'
import {
  addChecklistItem,
  completeTask,
  createTask,
  deleteTask,
  removeChecklistItem,
  rereadTasks,
  stepBack,
  stepKey,
  subtaskKey,
  tickChecklistItem,
} from '../taskData'
import { useTicks } from '../useTicks'

export function Checklist({ task }: { task: TaskRecord }) {
  const { write, error } = useWrite()
  const ticks = useChoices()
  function itemStep(item: ChecklistItemRecord) {
    // Names the choice by task and item, for example "step:7:3", so ticks of different items are
    // kept apart.
    const tick = `step:${task.id}:${item.id}`
    // The choice made here may be ahead of the record, so the next toggle has to start from what
    // is shown and not from item.done.
    const isDone = ticks.shown(tick, item.done)
    return (
      <Step
        key={item.id}
        text={item.text}
        isDone={isDone}
        onToggle={() => ticks.choose(tick, !isDone, (done) => tickChecklistItem(task.id, item, done))}
        onRemove={() =>
          write(() => removeChecklistItem(task.id, item), { key: item.id, undo: () => stepBack(task.id, item) })
        }
      />
    )
  }
  // The count in the heading comes from the task record, so it does not follow a tick until the
  // record changes.
  return (
    <section className="kx-stack">
      <h3 className="crm-caption">
        Чекліст{task.checklist_total ? ` · ${task.checklist_done ?? 0}/${task.checklist_total}` : ''}
      </h3>
      {task.checklist?.map(itemStep)}
      <AddStep
        label="Додати пункт"
        keptAs={stepKey(task.id)}
        write={write}
        onAdd={(text) => addChecklistItem(task.id, text)}
      />
      <ErrorNote error={error ?? ticks.error} />
    </section>
  )
}

export function Subtasks({ task }: { task: TaskRecord }) {
  const { write, error } = useWrite()
  // Subtasks are tasks themselves, so they are completed by the same call as any other task.
  const ticks = useTicks(completeTask)
  function remove({ id, title }: TaskRecord) {
    // Asks first, unlike removing a checklist item, which hands write an undo step instead. The id
    // is the key of the write.
    if (confirm(`Видалити підзавдання «${title}»?`)) void write(() => deleteTask(id), { key: id })
  }
  return (
    <section className="kx-stack">
      <h3 className="crm-caption">Підзавдання{task.subtask_count ? ` · ${task.subtask_count}` : ''}</h3>
      {task.subtasks?.map(ticks.ticked).map((subtask) => (
        <Step
          key={subtask.id}
          text={subtask.title}
          isDone={Boolean(subtask.completed_at)}
          onToggle={() => ticks.toggle(subtask)}
          onRemove={() => remove(subtask)}
        />
      ))}
      <AddStep
        label="Додати підзавдання"
        keptAs={subtaskKey(task.id)}
        write={write}
        onAdd={(title) => createTask({ title, parent_task_id: task.id })}
      />
      <ErrorNote error={error ?? ticks.error} />
    </section>
  )
}

interface StepProps {
  text: string
  isDone: boolean
  onToggle: () => void
  onRemove: () => void
}
/**
 * Knows nothing of what it stands for, which lets a checklist item and a subtask look the same.
 */
const Step = ({ text, isDone, onToggle, onRemove }: StepProps) => (
  <div className="task-step" data-done={isDone || undefined}>
    <AnimatedCheck size={18} checked={isDone} title={`Виконано: ${text}`} onClick={onToggle} />
    <span>{text}</span>
    <IconButton icon={X} title={`Видалити: ${text}`} onClick={onRemove} />
  </div>
)

interface AddProps {
  label: string
  /** Names the text that waits here, also while the task is closed. */
  keptAs: string
  /**
   * Comes from the list around it, so a failed adding shows in that list's error note.
   */
  write: Write['write']
  onAdd: (text: string) => Promise<unknown>
}
function AddStep({ label, keptAs, write, onAdd }: AddProps) {
  const [text, setText] = useKept(keptAs, '')
  // The tail of the queue. It is a ref because the next submit must see the new tail at once, and
  // changing it needs no redraw. It starts resolved, so the first step goes without a wait.
  const lastAdding = useRef<Promise<unknown>>(Promise.resolve())
  /** Steps are typed one after the other, faster than they are saved: they go in that order. */
  async function handleSubmit(event: FormEvent) {
    event.preventDefault()
    const added = text.trim()
    if (!added) return
    // Emptied before the save, so that the next step can be typed right away.
    setText('')
    // Turns true only after onAdd has succeeded. If "milk" fails while "bread" is being typed, the
    // field becomes "milk, bread".
    let isAdded = false
    const add = async () => {
      await onAdd(added)
      isAdded = true
    }
    // Submit "milk" and then "bread" quickly, and the write for "bread" starts only when the one
    // for "milk" has settled.
    const adding = lastAdding.current.then(() => write(add, { reread: rereadTasks }))
    // Set before the await; otherwise a second submit would queue behind the old tail and overtake
    // this one.
    lastAdding.current = adding
    await adding
    // What was not saved comes back, before what is being typed by now; also when the task has been closed meanwhile.
    if (!isAdded) setText((now) => (now ? `${added}, ${now}` : added))
  }
  return (
    <form className="crm-add" data-kept onSubmit={handleSubmit}>
      <input
        className="lg-input"
        aria-label={label}
        placeholder={`${label}…`}
        maxLength={500}
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
      <Button type="submit" icon={Plus} size="lg" aria-label={label} disabled={!text.trim()}></Button>
    </form>
  )
}
