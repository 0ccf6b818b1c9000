import { useEffect } from 'react'
import { finishNote, notesLeft } from '@/core/api/noteOver'
import { crmNoteKey, saveCrmNote } from '@/orders/noteData'
import { customerNotesKey, saveCustomerNotes } from './customerData'

const NOTES = [
  { keyOf: crmNoteKey, save: saveCrmNote },
  { keyOf: customerNotesKey, save: saveCustomerNotes },
]

/** Saves the notes that a page could not send any more as it closed. It shows nothing. */
export default function LeftNotes() {
  useEffect(() => {
    for (const { key, note } of notesLeft()) {
      const id = Number(key.split(':')[1])
      const save = NOTES.find(({ keyOf }) => keyOf(id) === key)?.save
      if (save) void finishNote(key, note, save(id, note.text, note.begunFrom))
    }
  }, [])
  return null
}
