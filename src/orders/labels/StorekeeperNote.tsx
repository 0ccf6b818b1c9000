import { useEffect, useId, useRef, useState } from 'react'
import { isUnanswered } from '@/core/api/failures'
import { closeNote, finishNote, OtherNote, waitingNote } from '@/core/api/noteOver'
import { keep, TAB, useUnsaved } from '@/core/unsaved'
import { useBriefState } from '@/core/useBriefState'
import { TextConflict } from '@/ui_kit/TextConflict'
import { crmNoteKey, flushCrmNote, lookAtCrmNote, saveCrmNote } from '../noteData'
import './labels.css'

interface Props {
  orderPk: number
  /** How the order is called. */
  orderNo: string
  note: string | null | undefined
}
/** What the storekeeper has to know; the buyer never sees it. It is saved by itself. */
export function StorekeeperNote({ orderPk, orderNo, note }: Props) {
  const key = crmNoteKey(orderPk)
  const known = note ?? ''
  // Still being typed when the card was closed the last time, and not yet stored.
  const [leftOver] = useState(() => waitingNote(key))
  const [text, setText] = useState(leftOver?.text ?? known)
  const [saved, setSaved] = useState(leftOver?.begunFrom ?? known)
  /** What was sent, as long as nobody knows whether it is stored. It may come back as the order's note. */
  const [unanswered, setUnanswered] = useState(leftOver?.text)
  const [isSaving, setSaving] = useState(false)
  /** `lost`: nobody has refused it, so it is sent again by itself. */
  const [result, setResult] = useBriefState<'saved' | 'error' | 'lost' | undefined>(
    undefined,
    (now) => now === 'saved' && 1800,
  )
  const hasFailed = result === 'error' || result === 'lost'
  const isDirty = [saved, unanswered ?? saved].some((stored) => text.trim() !== stored.trim())
  const id = useId()

  // Another's text only comes into a field in which nobody is writing.
  const [seen, setSeen] = useState(saved)
  const isOwn = [saved, text, unanswered].some((own) => own?.trim() === known.trim())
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
  const running = useRef<{ text: string; sending: Promise<unknown> }>(undefined)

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
    const timer = setTimeout(() => saveLatest.current(), result === 'lost' ? 5000 : 1000)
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
      if (!isDirty) return
      const { text, begunFrom } = draft
      const earlier = running.current
      // What is on its way has to be there first: it would else arrive last, or pass for somebody else's note.
      async function saveLast() {
        const isStored = await earlier?.sending.then(
          () => true,
          () => false,
        )
        if (!earlier || !isStored) return saveCrmNote(orderPk, text, begunFrom)
        if (earlier.text !== text) await saveCrmNote(orderPk, text, earlier.text)
      }
      void finishNote(key, draft, saveLast())
    }
  }, [orderPk, key])

  return (
    <div className="onote">
      <label htmlFor={id}>
        Коментар для комірника <span>· покупець не бачить</span>
      </label>
      <div className="onote-field" data-text={text}>
        <textarea
          id={id}
          className="lg-input"
          rows={1}
          maxLength={1000}
          placeholder="Напр.: покласти подарунок"
          value={text}
          onChange={({ target }) => {
            setText(target.value)
            setResult(undefined)
          }}
          onBlur={save}
        />
      </div>
      {isConflict && (
        <TextConflict
          maxLength={1000}
          mine={text}
          theirs={known}
          onChoose={(chosen) => {
            setText(chosen)
            setSaved(known)
            setSeen(known)
            setUnanswered(undefined)
            setResult(undefined)
          }}
        />
      )}
      <small role="status" data-result={isSaving ? undefined : hasFailed ? 'error' : result}>
        {isSaving
          ? 'Зберігаю…'
          : result === 'saved'
            ? 'Збережено — комірник побачить у списку й за посиланням'
            : hasFailed && isDirty && 'Не вдалося зберегти'}
      </small>
    </div>
  )
}
