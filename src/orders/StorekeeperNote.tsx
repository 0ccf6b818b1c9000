import { useId } from 'react'
import { useSavedNote } from '@/core/api/useSavedNote'
import { TextConflict } from '@/ui_kit/TextConflict'
import { storekeeperNote } from './noteData'
import './StorekeeperNote.css'

const LONGEST = 1_000

interface Props {
  orderPk: number
  /** How the order is called. */
  orderNo: string
  note: string | null | undefined
}
/** What the storekeeper has to know; the buyer never sees it. It is saved by itself. */
export function StorekeeperNote({ orderPk, orderNo, note }: Props) {
  const { text, type, save, state, theirs, settle } = useSavedNote(storekeeperNote(orderPk, orderNo), note ?? '')
  const hasFailed = state === 'lost' || state === 'refused'
  const id = useId()
  return (
    <div className="onote">
      <label htmlFor={id}>
        Коментар для комірника <span>· покупець не бачить</span>
      </label>
      <div className="onote-field" data-text={text}>
        <textarea
          id={id}
          data-kept
          className="lg-input"
          rows={1}
          maxLength={LONGEST}
          placeholder="Напр.: покласти подарунок"
          value={text}
          onChange={({ target }) => type(target.value)}
          onBlur={save}
        />
      </div>
      {theirs !== undefined && <TextConflict maxLength={LONGEST} mine={text} theirs={theirs} onChoose={settle} />}
      <small role="status" data-result={state === 'saved' ? 'saved' : hasFailed ? 'error' : undefined}>
        {state === 'saving' && 'Зберігаю…'}
        {state === 'saved' && 'Збережено — комірник побачить у списку й за посиланням'}
        {hasFailed && 'Не вдалося зберегти'}
      </small>
    </div>
  )
}
