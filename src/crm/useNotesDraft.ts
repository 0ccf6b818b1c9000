import { useEffect, useEffectEvent, useState } from 'react'
import { isRefusal } from '@/core/api/failures'
import { closeNote, OtherNote, type TypedNote, waitingNote } from '@/core/api/noteOver'
import { chooseLast } from '@/core/api/useChoices'
import { showToast } from '@/core/events'
import { keep, keptAt } from '@/core/unsaved'
import type { CustomerDetail } from './customer'
import { customerNotesKey, lookAtCustomerNotes, saveCustomer, saveCustomerNotes } from './customerData'

const PAUSE_MS = 700
const RETRY_MS = 5_000
const SAVED_MARK_MS = 1_500
const NOT_SAVED = 'Замітку не збережено'

/** Typed and not yet saved. It outlives the card: opened again, the card shows it and goes on saving. */
interface Draft extends TypedNote {
  /** Something was sent, and no answer has come: nobody knows what is stored. */
  isSent?: boolean
}

/** What was refused would be refused again: it waits for the next change of the text. */
export type NotesState = 'still' | 'waiting' | 'saving' | 'saved' | 'failed' | 'refused' | 'conflict'
export const NOTES_PROBLEMS: Partial<Record<NotesState, string>> = {
  failed: 'Не збережено. Пробуємо ще раз…',
  refused: 'Не збережено: сервер не прийняв цей текст',
}

/** A buyer's notes, saved after each pause in typing and when the field leaves the screen. */
export function useNotesDraft({ id, name, notes }: CustomerDetail) {
  const key = customerNotesKey(id)
  const draftNow = () => keptAt<Draft>(key)
  const [leftOver] = useState(() => waitingNote<Draft>(key))
  const [typed, setTyped] = useState(leftOver?.text)
  const [theirs, setTheirs] = useState('')
  const [state, setState] = useState<NotesState>(typed === undefined ? 'still' : 'waiting')
  /** Typing on has begun a new wait, which the end of an earlier save leaves alone. */
  const endSaving = (outcome: NotesState) => setState((now) => (now === 'saving' ? outcome : now))

  function noteStored(text: string) {
    const latest = draftNow()
    if (latest) keep(key, latest.text === text ? undefined : { text: latest.text, begunFrom: text })
  }
  /** Its turn comes after the save before it: only then is it known what the text lies over. */
  async function store(text: string) {
    const draft = draftNow()
    // None: the page has sent it as its last, or its writer has signed out.
    if (!draft) return
    keep(key, { ...draft, isSent: true })
    await saveCustomerNotes(id, text, draft.begunFrom)
    noteStored(text)
  }
  function tellFailure(problem: unknown) {
    if (problem instanceof OtherNote) {
      setTheirs(problem.theirs)
      setState('conflict')
    } else endSaving(isRefusal(problem) && problem.status < 500 ? 'refused' : 'failed')
  }
  const isStored = ({ text, begunFrom, isSent }: Draft) => text === begunFrom && !isSent

  const save = useEffectEvent(async (): Promise<boolean> => {
    const draft = draftNow()
    // There is none once a card that is closed by now has saved it.
    if (!draft || isStored(draft)) {
      keep(key, undefined)
      setState('still')
      return true
    }
    setState('saving')
    const isSaved = await chooseLast(key, draft.text, store, tellFailure)
    endSaving(isSaved ? 'saved' : 'failed')
    return isSaved
  })

  const where = `Відкрийте замітки покупця ${name} ще раз: текст чекає там.`
  const saveAtLeaving = useEffectEvent(async () => {
    const isSaved = await save()
    if (!isSaved) showToast({ ok: false, title: NOT_SAVED, text: where })
    return isSaved
  })
  /** A page that closes hears no answer, neither to this nor to a save under way: it can only send. */
  const sendLast = useEffectEvent(() => {
    const draft = draftNow()
    if (!draft || isStored(draft)) return
    const send = () =>
      void saveCustomer(id, { notes: draft.text }, true).then(
        () => noteStored(draft.text),
        () => {},
      )
    closeNote(key, { ...draft, title: NOT_SAVED, where }, send)
  })

  useEffect(() => {
    if (typed === undefined || ['still', 'saving', 'refused', 'conflict'].includes(state)) return
    const timer =
      state === 'saved'
        ? setTimeout(() => setState('still'), SAVED_MARK_MS)
        : setTimeout(() => save(), state === 'failed' ? RETRY_MS : PAUSE_MS)
    return () => clearTimeout(timer)
  }, [typed, state])

  const takeUp = useEffectEvent(() => leftOver && !draftNow() && keep(key, leftOver))
  useEffect(() => {
    takeUp()
    const leavePage = () => sendLast()
    window.addEventListener('pagehide', leavePage)
    return () => {
      // The text goes on waiting without its card.
      void saveAtLeaving().then((isSaved) => isSaved && window.removeEventListener('pagehide', leavePage))
    }
  }, [])

  /** A page that closes can only send: what somebody else has written has to be here by then. */
  async function lookFirst(begunFrom: string) {
    const other = await lookAtCustomerNotes(id, begunFrom)
    const draft = draftNow()
    const isOverSame = draft?.begunFrom === begunFrom && !draft.isSent
    if (isOverSame && other !== undefined) tellFailure(new OtherNote(other))
  }

  function type(text: string) {
    // Without a draft, what the field shows is what is stored.
    const draft = draftNow()
    const begunFrom = draft?.begunFrom ?? typed ?? notes ?? ''
    if (!draft) lookFirst(begunFrom).catch(() => {})
    keep(key, { ...draft, begunFrom, text })
    setTyped(text)
    if (state !== 'conflict') setState('waiting')
  }
  /** Once the user has seen what somebody else wrote. */
  function settle(text: string) {
    keep(key, { text, begunFrom: theirs })
    setTyped(text)
    setState('waiting')
  }
  return { text: typed ?? notes ?? '', state, type, theirs, settle }
}
