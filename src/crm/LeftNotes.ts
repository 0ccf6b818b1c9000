import { useEffect } from 'react'
import { finishLeft } from '@/core/api/useSavedNote'
import { storekeeperNoteAt } from '@/orders/noteData'
import { customerNoteAt } from './customerData'

/** Saves the notes that a page could not send any more as it closed. It shows nothing. */
export default function LeftNotes() {
  useEffect(() => finishLeft((key) => storekeeperNoteAt(key) ?? customerNoteAt(key)), [])
  return null
}
