import { useEffect, useId, useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { showToast } from '@/core/events'
import { useBriefState } from '@/core/useBriefState'
import { flushCrmNote, saveCrmNote } from '../orderData'
import './labels.css'

/** By order: what was still being typed when the card closed. It counts until the server has it. */
const leftOver = new Map<number, string>()

/** `sending`: the request that carries this text already. */
async function flush(orderPk: number, text: string, sending: Promise<unknown> = flushCrmNote(orderPk, text)) {
  leftOver.set(orderPk, text)
  try {
    await sending
    if (leftOver.get(orderPk) === text) leftOver.delete(orderPk)
  } catch (problem) {
    showToast({
      ok: false,
      title: 'Коментар для комірника не збережено',
      text: `${errorText(problem)} Відкрийте замовлення ще раз: текст чекає в картці.`,
    })
  }
}

/** What the storekeeper has to know; the buyer never sees it. It is saved by itself. */
export function StorekeeperNote({ orderPk, note }: { orderPk: number; note: string | null | undefined }) {
  const known = note ?? ''
  const [text, setText] = useState(leftOver.get(orderPk) ?? known)
  const [saved, setSaved] = useState(known)
  const [isSaving, setSaving] = useState(false)
  const [result, setResult] = useBriefState<'saved' | 'error' | undefined>(undefined, (now) => now === 'saved' && 1800)
  const isDirty = text.trim() !== saved.trim()
  const id = useId()
  const latest = useRef({ text, isDirty })
  latest.current = { text, isDirty }
  const running = useRef<{ text: string; sending: Promise<unknown> }>(undefined)

  // Another's text only comes into a field in which nobody is writing.
  const [seen, setSeen] = useState(known)
  if (known !== seen) {
    setSeen(known)
    if (!isDirty && !isSaving && known.trim() !== saved.trim()) {
      setText(known)
      setSaved(known)
    }
  }

  async function save() {
    // One after the other, so that an older text never arrives last; what is still unsaved then goes with the next.
    if (!isDirty || isSaving) return
    setSaving(true)
    const sending = saveCrmNote(orderPk, text)
    running.current = { text, sending }
    try {
      await sending
      leftOver.delete(orderPk)
      setSaved(text)
      if (latest.current.text === text) setResult('saved')
    } catch {
      setResult('error')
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
    const timer = setTimeout(() => saveLatest.current(), 1000)
    return () => clearTimeout(timer)
  }, [text, isDirty, isSaving, result])
  useEffect(() => {
    // A request under way ends with the page, but not with the card.
    const leavePage = () => {
      if (latest.current.isDirty) void flush(orderPk, latest.current.text)
    }
    window.addEventListener('pagehide', leavePage)
    return () => {
      window.removeEventListener('pagehide', leavePage)
      const { text, isDirty } = latest.current
      if (isDirty) void flush(orderPk, text, running.current?.text === text ? running.current.sending : undefined)
    }
  }, [orderPk])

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
      <small role="status" data-result={isSaving ? undefined : result}>
        {isSaving
          ? 'Зберігаю…'
          : result === 'saved'
            ? 'Збережено — комірник побачить у списку й за посиланням'
            : result === 'error' && 'Не вдалося зберегти'}
      </small>
    </div>
  )
}
