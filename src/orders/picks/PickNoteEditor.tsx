import { Plus } from 'lucide-react'
import { byStatus, errorText } from '@/core/api/failures'
import { isConflict } from '@/core/api/mergedForm'
import { type Draft, saveNote } from '@/core/api/useSavedNote'
import { focusAtEnd } from '@/core/selectAtOnce'
import { Button } from '@/ui_kit/Button'
import { TextConflict } from '@/ui_kit/TextConflict'
import type { byOrder } from '../byOrder'
import { storekeeperNote } from '../noteData'
import { buyersNote, type PickOrderRecord } from '../pickList'

/** A note that is being typed. */
export interface NoteDraft extends Draft {
  /** What somebody else has written instead of that one. */
  theirs?: string
  /** Of the rows that name the order, the one it is typed under; begun in the other view, the first one. */
  row?: number
  isSaving?: boolean
  problem?: string
}
/** They live above the views, so that changing them loses nothing, and beside rendering: a key press draws one editor. */
export type NoteDrafts = ReturnType<typeof byOrder<NoteDraft>>

interface Props {
  order: PickOrderRecord
  /** Says which order is meant, where several stand together. */
  label?: string
  /** The note is offered under each product of the order, and typed in one place. */
  place?: { row: number; isFirst: boolean }
  drafts: NoteDrafts
  onSaved: (note: string | null) => void
}
/** What the buyer has written, and below it what the storekeeper is told. */
export const PickNotes = (props: Props) => (
  <>
    {props.order.buyer_note && (
      <p className="pick-note">
        {props.label && <b className="kx-mono">{props.label}: </b>}
        {buyersNote(props.order)}
      </p>
    )}
    <PickNoteEditor {...props} />
  </>
)

/** The same note for the storekeeper that the order's card holds. */
function PickNoteEditor({ order, label, place, drafts, onSaved }: Props) {
  const draft = drafts.use(order.id)
  const isHere = !place || (draft?.row === undefined ? place.isFirst : place.row === draft.row)
  const change = (next: Partial<NoteDraft>) =>
    drafts.set(order.id, { text: order.note, begunFrom: order.note, ...drafts.get(order.id), ...next })
  const edit = () => change({ row: place?.row })
  const end = () => drafts.set(order.id, undefined)

  if (!draft || !isHere)
    return order.note ? (
      <button type="button" className="pick-note" title="Змінити коментар" onClick={edit}>
        {label && <b className="kx-mono">{label}: </b>}
        {order.note}
      </button>
    ) : (
      <button type="button" className="pick-note-add" onClick={edit}>
        <Plus size={12} aria-hidden="true" />
        Коментар для комірника{label && ` · ${label}`}
      </button>
    )

  const { text, begunFrom, theirs, isSaving = false, problem } = draft
  async function save() {
    change({ isSaving: true, problem: undefined })
    try {
      await saveNote(storekeeperNote(order.id), { text, begunFrom })
      onSaved(text.trim() || null)
      end()
    } catch (failure) {
      if (isConflict<{ text: string }>(failure)) change({ isSaving: false, theirs: failure.found.now.text })
      else change({ isSaving: false, problem: errorText(failure, byStatus) })
    }
  }
  if (theirs !== undefined)
    return (
      <TextConflict
        maxLength={1000}
        mine={text}
        theirs={theirs}
        onChoose={(chosen) => change({ text: chosen, begunFrom: theirs, theirs: undefined })}
      />
    )
  return (
    <div className="pick-note-form">
      <textarea
        className="lg-input"
        data-kept
        aria-label={`Коментар для комірника${label ? ` · ${label}` : ''}`}
        ref={focusAtEnd}
        rows={2}
        maxLength={1000}
        placeholder="Наприклад: покласти подарунок, упакувати в коробку"
        readOnly={isSaving}
        value={text}
        onChange={({ target }) => change({ text: target.value })}
      />
      <Button kind="primary" isBusy={isSaving} busyLabel="Зберігаю…" onClick={save}>
        Зберегти
      </Button>
      <Button disabled={isSaving} onClick={end}>
        Скасувати
      </Button>
      {problem && <span role="alert">{problem}</span>}
    </div>
  )
}
