import type { ChangeEvent, KeyboardEvent } from 'react'
import { type Note, useSavedNote } from '@/core/api/useSavedNote'

const LONGEST_NOTE = 5_000
export const NOTE_NOT_SAVED = 'Не збережено — натисніть Enter у полі ще раз'

type Field = HTMLInputElement | HTMLTextAreaElement
interface Stored {
  read: () => Promise<string | null | undefined>
  save: (text: string) => Promise<unknown>
}

/** A note that is saved when its field is left. */
export function useNoteField(record: string, stored: string, { read, save: write }: Stored) {
  const note: Note = {
    key: `operator-note:${record}`,
    read: async () => ({ text: (await read()) ?? '' }),
    send: write,
    title: 'Замітку не збережено',
    where: 'Текст чекає в її полі.',
  }
  const { text, type, save, state, theirs, settle } = useSavedNote(note, stored, { isSavedWhenLeft: true })
  function onKeyDown(event: KeyboardEvent<Field>) {
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return
    event.preventDefault()
    event.currentTarget.blur()
  }
  const hasFailed = state === 'lost' || state === 'refused'
  return {
    hasFailed,
    /** For a `TextConflict` beside the field. */
    conflict: theirs !== undefined && {
      mine: text,
      theirs,
      maxLength: LONGEST_NOTE,
      onChoose(chosen: string) {
        settle(chosen)
        save()
      },
    },
    field: {
      value: text,
      onChange: ({ target }: ChangeEvent<Field>) => type(target.value),
      onBlur: save,
      onKeyDown,
      'data-state': hasFailed ? 'failed' : state === 'saving' ? state : undefined,
      'data-kept': true,
    },
  }
}
