import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { isRefusal } from '@/core/api/failures'
import { showToast } from '@/core/events'
import type { CustomerDetail } from './customer'
import { OtherNotes, saveCustomer, saveCustomerNotes } from './customerData'

const PAUSE_MS = 700
const RETRY_MS = 5_000
const SAVED_MARK_MS = 1_500

interface Draft {
  text: string
  /** The notes that it was typed over: a colleague's newer ones are not replaced. */
  begunFrom: string
}
/** Typed and not yet saved, by buyer. It outlives the card: opened again, the card shows it and goes on saving. */
const unsaved = new Map<number, Draft>()

/** What was refused would be refused again: it waits for the next change of the text. */
export type NotesState = 'still' | 'waiting' | 'saving' | 'saved' | 'failed' | 'refused' | 'conflict'

/** A buyer's notes, saved after each pause in typing and when the field leaves the screen. */
export function useNotesDraft({ id, name, notes }: CustomerDetail) {
  const [typed, setTyped] = useState(unsaved.get(id)?.text)
  const [theirs, setTheirs] = useState('')
  const saved = useRef(notes ?? '')
  const [state, setState] = useState<NotesState>(typed === undefined ? 'still' : 'waiting')
  const sending = useRef<{ text: string; isSaved: Promise<boolean> }>(null)

  async function send({ text, begunFrom }: Draft, isLast: boolean): Promise<boolean> {
    setState('saving')
    let outcome: NotesState = 'saved'
    try {
      // A page that closes hears no answer: it can only send.
      await (isLast ? saveCustomer(id, { notes: text }, true) : saveCustomerNotes(id, text, begunFrom))
      saved.current = text
    } catch (problem) {
      outcome = isRefusal(problem) && problem.status < 500 ? 'refused' : 'failed'
      if (problem instanceof OtherNotes) outcome = 'conflict'
      if (problem instanceof OtherNotes) setTheirs(problem.theirs)
    }
    if (sending.current?.text === text) sending.current = null
    const isSaved = outcome === 'saved'
    const latest = unsaved.get(id)
    if (isSaved && latest?.text === text) unsaved.delete(id)
    else if (isSaved && latest) unsaved.set(id, { ...latest, begunFrom: text })
    if (latest?.text === text || outcome === 'conflict') setState(outcome)
    return isSaved
  }

  const save = useEffectEvent(async (isLast = false): Promise<boolean> => {
    const draft = unsaved.get(id)
    if (draft === undefined) return true
    const { text, begunFrom } = draft
    if (text === begunFrom && !sending.current) {
      unsaved.delete(id)
      setState('still')
      return true
    }
    if (isLast && state === 'conflict') return false
    if (sending.current?.text !== text) sending.current = { text, isSaved: send(draft, isLast) }
    return sending.current.isSaved
  })

  const saveAtLeaving = useEffectEvent(async (isLast: boolean) => {
    if (await save(isLast)) return
    const text = `Відкрийте замітки покупця ${name} ще раз: текст чекає там, доки відкрита ця сторінка.`
    showToast({ ok: false, title: 'Замітку не збережено', text })
  })

  useEffect(() => {
    if (typed === undefined || ['still', 'saving', 'refused', 'conflict'].includes(state)) return
    const timer =
      state === 'saved'
        ? setTimeout(() => setState('still'), SAVED_MARK_MS)
        : setTimeout(() => save(), state === 'failed' ? RETRY_MS : PAUSE_MS)
    return () => clearTimeout(timer)
  }, [typed, state])

  useEffect(() => {
    const leavePage = () => void saveAtLeaving(true)
    window.addEventListener('pagehide', leavePage)
    return () => {
      window.removeEventListener('pagehide', leavePage)
      void saveAtLeaving(false)
    }
  }, [])

  function type(text: string) {
    unsaved.set(id, { text, begunFrom: unsaved.get(id)?.begunFrom ?? saved.current })
    setTyped(text)
    if (state !== 'conflict') setState('waiting')
  }
  /** Once the user has seen what somebody else wrote. */
  function settle(text: string) {
    unsaved.set(id, { text, begunFrom: theirs })
    setTyped(text)
    setState('waiting')
  }
  return { text: typed ?? notes ?? '', state, type, theirs, settle }
}
