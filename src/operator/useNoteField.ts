import { type ChangeEvent, type KeyboardEvent, useRef, useState } from 'react'
import { TAB, useUnsaved } from '@/core/unsaved'

type Field = HTMLInputElement | HTMLTextAreaElement

/** A note that is saved when its field is left. A poll replaces only a text that holds nothing unsaved. */
export function useNoteField(stored: string, save: (text: string) => Promise<unknown>) {
  const [text, setText] = useState(stored)
  const [polled, setPolled] = useState(stored)
  const [saved, setSaved] = useState(stored)
  const [state, setState] = useState<'saving' | 'failed' | undefined>()
  useUnsaved(text.trim() !== saved.trim(), TAB)
  useUnsaved(state === 'failed')
  const queue = useRef<Promise<unknown>>(Promise.resolve())

  if (stored !== polled) {
    setPolled(stored)
    if (!state) setSaved(stored)
    if (!state && text === saved) setText(stored)
  }

  function onBlur() {
    if (text.trim() === saved.trim() && state !== 'failed') return
    setState('saving')
    setSaved(text)
    // One after another, so that the last text is the one that stays.
    queue.current = queue.current
      .then(() => save(text))
      .then(
        () => setState(undefined),
        () => setState('failed'),
      )
  }
  function onKeyDown(event: KeyboardEvent<Field>) {
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return
    event.preventDefault()
    event.currentTarget.blur()
  }
  const onChange = ({ target }: ChangeEvent<Field>) => setText(target.value)
  return {
    hasFailed: state === 'failed',
    field: { value: text, onChange, onBlur, onKeyDown, 'data-state': state, 'data-kept': true },
  }
}

export const NOTE_NOT_SAVED = 'Не збережено — натисніть Enter у полі ще раз'
