import { type ChangeEvent, type KeyboardEvent, useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { OtherNote, saveNoteOver, type TypedNote } from '@/core/api/noteOver'
import { showToast } from '@/core/events'
import { keep, keptAt } from '@/core/unsaved'

const LONGEST_NOTE = 5_000

type Field = HTMLInputElement | HTMLTextAreaElement

interface Stored {
  /** The note as it is now. */
  read: () => Promise<string | null | undefined>
  save: (text: string) => Promise<unknown>
}

/**
 * A note that is saved when its field is left. A poll replaces only a text that holds nothing unsaved, and when it
 * takes the row away, the text waits for it under `record`.
 */
export function useNoteField(record: string, stored: string, { read, save }: Stored) {
  const key = `operator-note:${record}`
  const keptNow = () => keptAt<TypedNote>(key)
  const [text, setText] = useState(() => keptNow()?.text ?? stored)
  const [polled, setPolled] = useState(stored)
  const [state, setState] = useState<'saving' | 'failed' | undefined>(() =>
    text.trim() === stored.trim() ? undefined : 'failed',
  )
  const [saved, setSaved] = useState(() => (state && keptNow()?.begunFrom) ?? stored)
  /** What another operator has written while this one was typing. */
  const [theirs, setTheirs] = useState<string | null>(null)
  const hasConflict = theirs !== null && theirs.trim() !== text.trim()
  const queue = useRef<Promise<unknown>>(Promise.resolve())

  if (stored !== polled) {
    const hasArrived = state === 'failed' && text.trim() === stored.trim()
    setPolled(stored)
    if (hasArrived) setState(undefined)
    if (!state || hasArrived) setSaved(stored)
    if (!state && text === saved) setText(stored)
    else if (state !== 'saving' && !hasArrived && stored !== saved) setTheirs(stored)
  }

  const forget = (written: string) => keptNow()?.text === written && keep(key, undefined)

  function onBlur() {
    // What is on its way is forgotten once it has arrived.
    if (text.trim() === saved.trim() && state !== 'failed') return state || forget(text)
    if (!hasConflict) send(text)
  }
  function send(text: string, begunFrom = saved) {
    setTheirs(null)
    setState('saving')
    setSaved(text)
    // One after another, so that the last text is the one that stays.
    queue.current = queue.current
      .then(() => saveNoteOver({ key, text, begunFrom, read, save: () => save(text) }))
      .then(
        () => {
          forget(text)
          setState(undefined)
        },
        (problem) => {
          setSaved((now) => (now === text ? begunFrom : now))
          if (problem instanceof OtherNote) {
            setTheirs(problem.theirs)
            return setState(undefined)
          }
          setState('failed')
          // The press that left the field may have taken its row away.
          showToast({ ok: false, title: 'Замітку не збережено', text: errorText(problem) })
        },
      )
  }
  function onKeyDown(event: KeyboardEvent<Field>) {
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return
    event.preventDefault()
    event.currentTarget.blur()
  }
  function onChange({ target }: ChangeEvent<Field>) {
    setText(target.value)
    keep(key, { begunFrom: saved, ...keptNow(), text: target.value })
  }
  return {
    hasFailed: state === 'failed',
    /** For a `TextConflict` beside the field. */
    conflict: hasConflict && {
      mine: text,
      theirs,
      maxLength: LONGEST_NOTE,
      onChoose(chosen: string) {
        setText(chosen)
        keep(key, { text: chosen, begunFrom: theirs })
        send(chosen, theirs)
      },
    },
    field: { value: text, onChange, onBlur, onKeyDown, 'data-state': state, 'data-kept': true },
  }
}

export const NOTE_NOT_SAVED = 'Не збережено — натисніть Enter у полі ще раз'
