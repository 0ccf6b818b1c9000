import { Plus } from 'lucide-react'
import { useState } from 'react'
import { saveCrmNote } from '../orderData'
import type { PickOrderRecord } from '../pickList'
import { refusalText } from '../refusalText'

interface Props {
  order: PickOrderRecord
  /** Says which order is meant, where several stand together. */
  label?: string
  /** What is being typed. It lives above the views, so that changing them loses nothing. */
  draft: string | undefined
  onDraft: (text: string | undefined) => void
  onSaved: (note: string | null) => void
}
/** The same note for the storekeeper that the order's card holds. */
export function PickNoteEditor({ order, label, draft, onDraft, onSaved }: Props) {
  const [isSaving, setSaving] = useState(false)
  const [problem, setProblem] = useState('')

  async function save() {
    setSaving(true)
    setProblem('')
    try {
      const answer = await saveCrmNote(order.id, draft ?? '')
      onSaved(answer?.crm_note ?? null)
      onDraft(undefined)
    } catch (failure) {
      setProblem(refusalText(failure))
    }
    setSaving(false)
  }
  function cancel() {
    setProblem('')
    onDraft(undefined)
  }

  if (draft === undefined)
    return order.note ? (
      <button type="button" className="pick-note" title="Змінити коментар" onClick={() => onDraft(order.note)}>
        {label && <b className="kx-mono">{label}: </b>}
        {order.note}
      </button>
    ) : (
      <button type="button" className="pick-note-add" onClick={() => onDraft('')}>
        <Plus size={12} aria-hidden="true" />
        Коментар для комірника{label && ` · ${label}`}
      </button>
    )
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
        value={draft}
        onChange={({ target }) => onDraft(target.value)}
      />
      <button type="button" className="kx-btn primary" disabled={isSaving} onClick={save}>
        {isSaving ? 'Зберігаю…' : 'Зберегти'}
      </button>
      <button type="button" className="kx-btn" disabled={isSaving} onClick={cancel}>
        Скасувати
      </button>
      {problem && <span role="alert">{problem}</span>}
    </div>
  )
}
