import { type ComponentProps, useRef, useState } from 'react'
import { useSaveOnLeave } from './useSaveOnLeave'

interface Props extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  initial: string
  /** Drops what may not be typed. */
  clean?: (text: string) => string
  /** Gets the trimmed text, only a changed one, and what stood there before. Answering false keeps the field open. */
  onSave: (text: string, opened: string) => unknown
  onClose: () => void
}

/** Stands in for a value while it is edited: Enter or leaving it saves, once; Escape drops what was typed. */
export function InlineInput({ initial, clean = (text) => text, onSave, onClose, ...attributes }: Props) {
  // The value may change under the open field: an untouched text would then put the old one back.
  const [opened] = useState(initial)
  const [text, setText] = useState(opened)
  const [isSaving, setSaving] = useState(false)
  // The field loses the focus as it closes, before any state would say so.
  const isSettled = useRef(false)
  const { leaving } = useSaveOnLeave(text.trim() !== opened, save)

  async function save() {
    if (isSettled.current) return
    isSettled.current = true
    setSaving(true)
    if (text.trim() === opened || (await onSave(text.trim(), opened)) !== false) return onClose()
    isSettled.current = false
    setSaving(false)
  }
  return (
    <input
      className="kx-input"
      autoComplete="off"
      // biome-ignore lint/a11y/noAutofocus: it has just taken the place of what was pressed
      autoFocus
      {...attributes}
      value={text}
      readOnly={isSaving}
      data-kept
      data-inline
      aria-busy={isSaving}
      onChange={({ target }) => setText(clean(target.value))}
      onClick={(event) => event.stopPropagation()}
      data-replaced
      {...leaving}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' && event.key !== 'Escape') return
        event.preventDefault()
        event.stopPropagation()
        if (event.key === 'Enter') return void save()
        isSettled.current = true
        onClose()
      }}
    />
  )
}

/** Whether a value is being edited. Give `opener` as `ref` to its button: it gets back the focus that the field drops. */
export function useInlineEdit() {
  const [isEditing, setEditing] = useState(false)
  const isReturning = useRef(false)
  return {
    isEditing,
    open: () => setEditing(true),
    close() {
      isReturning.current = true
      setEditing(false)
    },
    opener(button: HTMLElement | null) {
      if (!button) return
      if (isReturning.current && document.activeElement === document.body) button.focus({ preventScroll: true })
      isReturning.current = false
    },
  }
}
