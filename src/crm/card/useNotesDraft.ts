import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { showToast } from '@/core/events'
import type { CustomerDetail } from '../customer'
import { saveCustomer } from '../customerData'

const PAUSE_MS = 700
const RETRY_MS = 5_000
const SAVED_MARK_MS = 1_500

/** Typed and not yet saved, by buyer. It outlives the card: opened again, the card shows it and goes on saving. */
const unsaved = new Map<number, string>()

export type NotesState = 'still' | 'waiting' | 'saving' | 'saved' | 'failed'

/** A buyer's notes, saved after each pause in typing and when the field leaves the screen. */
export function useNotesDraft({ id, name, notes }: CustomerDetail) {
  const [typed, setTyped] = useState(unsaved.get(id))
  const [state, setState] = useState<NotesState>(typed === undefined ? 'still' : 'waiting')
  const sending = useRef<{ text: string; isSaved: Promise<boolean> }>(null)

  async function send(text: string, isLast: boolean): Promise<boolean> {
    setState('saving')
    const isSaved = await saveCustomer(id, { notes: text }, isLast).then(
      () => true,
      () => false,
    )
    if (sending.current?.text === text) sending.current = null
    if (unsaved.get(id) !== text) return isSaved
    if (isSaved) unsaved.delete(id)
    setState(isSaved ? 'saved' : 'failed')
    return isSaved
  }

  const save = useEffectEvent(async (isLast = false): Promise<boolean> => {
    const text = unsaved.get(id)
    if (text === undefined) return true
    if (sending.current?.text !== text) sending.current = { text, isSaved: send(text, isLast) }
    return sending.current.isSaved
  })

  const saveAtLeaving = useEffectEvent(async (isLast: boolean) => {
    if (await save(isLast)) return
    const text = `Відкрийте замітки покупця ${name} ще раз: текст чекає там, доки відкрита ця сторінка.`
    showToast({ ok: false, title: 'Замітку не збережено', text })
  })

  useEffect(() => {
    if (typed === undefined || state === 'still' || state === 'saving') return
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
    unsaved.set(id, text)
    setTyped(text)
    setState('waiting')
  }
  return { text: typed ?? notes ?? '', state, type }
}
