import { Plus } from 'lucide-react'
import { saveCrmNote } from '../orderData'
import type { PickOrderRecord } from '../pickList'
import { refusalText } from '../refusalText'

/** A note that is being typed. */
export interface NoteDraft {
  text: string
  isSaving?: boolean
  problem?: string
}

interface Props {
  order: PickOrderRecord
  /** Says which order is meant, where several stand together. */
  label?: string
  /** It lives above the views, so that changing them loses nothing. */
  draft: NoteDraft | undefined
  /** Goes over what is known of the draft; a new one begins with the saved note. `undefined` ends it. */
  onDraft: (change: Partial<NoteDraft> | undefined) => void
  onSaved: (note: string | null) => void
}
/** The same note for the storekeeper that the order's card holds. */
export function PickNoteEditor({ order, label, draft, onDraft, onSaved }: Props) {
  if (!draft)
    return order.note ? (
      <button type="button" className="pick-note" title="Змінити коментар" onClick={() => onDraft({})}>
        {label && <b className="kx-mono">{label}: </b>}
        {order.note}
      </button>
    ) : (
      <button type="button" className="pick-note-add" onClick={() => onDraft({})}>
        <Plus size={12} aria-hidden="true" />
        Коментар для комірника{label && ` · ${label}`}
      </button>
    )

  const { text, isSaving = false, problem } = draft
  async function save() {
    onDraft({ isSaving: true, problem: undefined })
    try {
      const answer = await saveCrmNote(order.id, text)
      onSaved(answer?.crm_note ?? null)
      onDraft(undefined)
    } catch (failure) {
      onDraft({ isSaving: false, problem: refusalText(failure) })
    }
  }
  return (
    <div className="pick-note-form">
      <textarea
        className="lg-input"
        aria-label={`Коментар для комірника${label ? ` · ${label}` : ''}`}
        // biome-ignore lint/a11y/noAutofocus: it appears by the press that asks for it
        autoFocus
        rows={2}
        maxLength={1000}
        placeholder="Наприклад: покласти подарунок, упакувати в коробку"
        readOnly={isSaving}
        value={text}
        onChange={({ target }) => onDraft({ text: target.value })}
      />
      <button type="button" className="kx-btn primary" disabled={isSaving} onClick={save}>
        {isSaving ? 'Зберігаю…' : 'Зберегти'}
      </button>
      <button type="button" className="kx-btn" disabled={isSaving} onClick={() => onDraft(undefined)}>
        Скасувати
      </button>
      {problem && <span role="alert">{problem}</span>}
    </div>
  )
}
