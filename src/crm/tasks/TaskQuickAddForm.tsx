/*
 * Adds a task from a single line with an optional due time and a priority. The draft is kept
 * outside the component under a fixed name, and the parent can start one for a chosen day through
 * the ref. On submit the draft is emptied before the request goes out, and a failure puts the text
 * back, merged with whatever was typed since. The order in handleSubmit matters: the task is built
 * first, then the draft is dropped, then the task is sent.
 */
import { Plus } from 'lucide-react'
import { type FormEvent, type Ref, useImperativeHandle, useRef } from 'react'
import { isUnanswered } from '@/core/api/failures'
import { useWrite, writeGuard } from '@/core/api/useWrite'
import { useIsMobile } from '@/core/useIsMobile'
import { useKeptText } from '@/core/useKeptText'
import { Button } from '@/ui_kit/Button'
import { DateField } from '@/ui_kit/DateField'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { dueFromField, TASK_PRIORITY_OPTIONS, type TaskPriority, usualDue } from '../task'
import { createTask, rereadTasks, tellUndated } from '../taskData'

export interface QuickAddHandle {
  /** Begins a task for that day. */
  prefill: (day: string) => void
}

/**
 * Shorter words for the phone; the values have to stay those of TaskPriority, since they go
 * straight into the draft.
 */
const SHORT_PRIORITIES = [
  ['low', 'Низька'],
  ['normal', 'Звичайна'],
  ['high', 'Висока'],
] as const

/** The text waits for whoever leaves while it is saved, and comes back. */
const guard = writeGuard()
const BLANK = { title: '', due: '', priority: 'normal' as TaskPriority }

export function TaskQuickAddForm({ ref }: { ref: Ref<QuickAddHandle> }) {
  const isMobile = useIsMobile()
  // The last argument tells when a draft is worth keeping: a due time or priority without a title
  // is not.
  const [draft, setDraft, dropDraft] = useKeptText('new-task', BLANK, ({ title }) => title !== '')
  const titleInput = useRef<HTMLInputElement>(null)
  const { write, isBusy, error } = useWrite({ guard, reread: rereadTasks })
  // Merges into the latest draft, not the one of this render, so two changes in a row do not undo
  // each other.
  const change = (fields: Partial<typeof BLANK>) => setDraft((known) => ({ ...known, ...fields }))
  const title = draft.title.trim()

  useImperativeHandle(ref, () => ({
    prefill(day) {
      // Sets the due time alone, so a title already typed stays.
      change({ due: usualDue(day) })
      titleInput.current?.focus()
    },
  }))

  async function handleSubmit(event: FormEvent) {
    event.preventDefault()
    // Enter can submit without the button, so an empty title and a save under way are checked here
    // as well.
    if (!title || isBusy) return
    // Built before the draft is dropped, so later typing cannot alter what is sent.
    const task = { title, due_at: dueFromField(draft.due), priority: draft.priority }
    const add = async () => {
      // The next task may be begun meanwhile.
      dropDraft()
      try {
        await createTask(task)
      } catch (problem) {
        // If "Call" fails while "Mail" is being typed, the field reads "Call, Mail". A due time
        // chosen since then wins over the old one, but the priority goes back to that of the
        // failed task.
        setDraft((now) =>
          now.title ? { ...draft, title: `${title}, ${now.title}`, due: now.due || draft.due } : draft,
        )
        // Without an answer the task may be there.
        if (!isUnanswered(problem)) alert('Не вдалось зберегти')
        // Thrown on, so that write learns of the failure too.
        throw problem
      }
      // Reached only once the task is created.
      if (!task.due_at) tellUndated()
    }
    await write(add, { key: title })
  }

  return (
    <form className="kx-card task-add" onSubmit={handleSubmit}>
      <input
        ref={titleInput}
        className="lg-input"
        aria-label="Нова задача"
        placeholder="Нова задача — напр. «Передзвонити Олені»"
        autoComplete="off"
        maxLength={500}
        value={draft.title}
        onChange={({ target }) => change({ title: target.value })}
      />
      <DateField
        hasTime
        title="Коли нагадати"
        aria-label="Коли нагадати"
        emptyText="Коли нагадати"
        value={draft.due}
        onChange={(due) => change({ due })}
      />
      <GlassSeg
        size="sm"
        ariaLabel="Пріоритет"
        options={isMobile ? SHORT_PRIORITIES : TASK_PRIORITY_OPTIONS}
        value={draft.priority}
        onChange={(priority) => change({ priority })}
      />
      <Button
        type="submit"
        icon={Plus}
        size="lg"
        kind="primary"
        isBusy={isBusy}
        busyLabel="Зберігаю…"
        disabled={!title}
      >
        Додати
      </Button>
      <ErrorNote error={error} />
    </form>
  )
}
