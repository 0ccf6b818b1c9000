import { useEffect, useRef, useState } from 'react'
import { isUnanswered } from '@/core/api/failures'
import { closeNote, finishNote, OtherNote, type TypedNote, waitingNote } from '@/core/api/noteOver'
import { keep, TAB, useUnsaved } from '@/core/unsaved'
import { useBriefState } from '@/core/useBriefState'
import { crmNoteKey, flushCrmNote, lookAtCrmNote, saveCrmNote } from '../noteData'

/** `lost`: nobody has refused it, so it is sent again by itself. */
type Result = 'saved' | 'error' | 'lost'
const SAVED_MARK_MS = 1_800
const PAUSE_MS = 1_000
const RETRY_MS = 5_000

const isSame = (one: string, other: string) => one.trim() === other.trim()

interface Noted {
  orderPk: number
  orderNo: string
  note: string | null | undefined
}
/** A storekeeper's note, saved after each pause in typing and when its field or card is left. */
export function useStorekeeperNote({ orderPk, orderNo, note }: Noted) {
  const key = crmNoteKey(orderPk)
  const known = note ?? ''
  // Still being typed when the card was closed the last time, and not yet stored.
  const [leftOver] = useState(() => waitingNote(key))
  const [text, setText] = useState(leftOver?.text ?? known)
  const [saved, setSaved] = useState(leftOver?.begunFrom ?? known)
  /** What was sent, as long as nobody knows whether it is stored. It may come back as the order's note. */
  const [unanswered, setUnanswered] = useState(leftOver?.text)
  const [isSaving, setSaving] = useState(false)
  const [result, setResult] = useBriefState<Result | undefined>(undefined, (now) => now === 'saved' && SAVED_MARK_MS)
  const hasFailed = result === 'error' || result === 'lost'
  const isDirty = [saved, unanswered ?? saved].some((stored) => !isSame(text, stored))

  // Another's text only comes into a field in which nobody is writing.
  const [seen, setSeen] = useState(saved)
  const isOwn = [saved, text, unanswered ?? saved].some((own) => isSame(own, known))
  const isConflict = known !== seen && !isOwn && !isSaving && isDirty
  if (known !== seen && !isSaving && !isConflict) {
    setSeen(known)
    setSaved(known)
    if (!isOwn) setText(known)
  }
  // As it closes, the page sends what is typed. It can't when that has just failed, nor over another's note.
  useUnsaved(isDirty && (isConflict || hasFailed), TAB)
  const draft = {
    text,
    begunFrom: saved,
    title: 'Коментар для комірника не збережено',
    where: `Відкрийте замовлення ${orderNo} ще раз: текст чекає в картці.`,
  }
  const latest = useRef({ draft, isDirty, isConflict })
  latest.current = { draft, isDirty, isConflict }
  useEffect(() => {
    if (isDirty) lookAtCrmNote(orderPk, latest.current.draft.begunFrom).catch(() => {})
  }, [isDirty, orderPk])
  const running = useRef<Running>(undefined)

  async function save() {
    // One after the other, so that an older text never arrives last; what is still unsaved then goes with the next.
    if (!isDirty || isSaving || isConflict) return
    setSaving(true)
    setUnanswered(text)
    const sending = saveCrmNote(orderPk, text, saved)
    running.current = { text, sending }
    try {
      await sending
      keep(key, undefined)
      setSaved(text)
      setUnanswered(undefined)
      if (latest.current.draft.text === text) setResult('saved')
    } catch (problem) {
      // Another's note is in the order by now, and shows beside this one.
      if (problem instanceof OtherNote) setUnanswered(undefined)
      else setResult(isUnanswered(problem) ? 'lost' : 'error')
    } finally {
      running.current = undefined
      setSaving(false)
    }
  }

  const saveLatest = useRef(save)
  saveLatest.current = save
  // biome-ignore lint/correctness/useExhaustiveDependencies: each key press starts the wait anew
  useEffect(() => {
    if (!isDirty || isSaving || result === 'error') return
    const timer = setTimeout(() => saveLatest.current(), result === 'lost' ? RETRY_MS : PAUSE_MS)
    return () => clearTimeout(timer)
  }, [text, isDirty, isSaving, result])
  useEffect(() => {
    keep(key, undefined)
    // A request under way ends with the page, but not with the card.
    const leavePage = () => {
      const { draft, isDirty, isConflict } = latest.current
      if (!isDirty) return
      const send = () => void finishNote(key, draft, flushCrmNote(orderPk, draft.text))
      closeNote(key, draft, !isConflict && send)
    }
    window.addEventListener('pagehide', leavePage)
    return () => {
      window.removeEventListener('pagehide', leavePage)
      const { draft, isDirty } = latest.current
      if (isDirty) void finishNote(key, draft, saveLast(orderPk, draft, running.current))
    }
  }, [orderPk, key])

  function type(next: string) {
    setText(next)
    setResult(undefined)
  }
  /** Once the user has seen what somebody else wrote. */
  function settle(chosen: string) {
    type(chosen)
    setSaved(known)
    setSeen(known)
    setUnanswered(undefined)
  }
  const state = isSaving ? 'saving' : hasFailed ? 'error' : result
  return { text, type, save, state, isDirty, theirs: isConflict ? known : undefined, settle }
}

interface Running {
  text: string
  sending: Promise<unknown>
}
/** What is on its way has to be there first: it would else arrive last, or pass for somebody else's note. */
async function saveLast(orderPk: number, { text, begunFrom }: TypedNote, earlier: Running | undefined) {
  const isStored = await earlier?.sending.then(
    () => true,
    () => false,
  )
  if (!earlier || !isStored) return saveCrmNote(orderPk, text, begunFrom)
  if (earlier.text !== text) await saveCrmNote(orderPk, text, earlier.text)
}
