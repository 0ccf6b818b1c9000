import { useRef } from 'react'

/** For buttons that put something into a text at its caret, or at its end until somebody has been in the field. */
export function useInsertion(text: string, onChange: (text: string) => void) {
  const area = useRef<HTMLTextAreaElement>(null)
  // A browser says of a field without a caret that it stands before the text.
  const isEntered = useRef(false)

  function insert(part: string, replacesChosen = false) {
    const field = area.current
    if (!field) return
    const { selectionStart: start, selectionEnd: end } = isEntered.current
      ? field
      : { selectionStart: text.length, selectionEnd: text.length }
    onChange(text.slice(0, start) + part + text.slice(replacesChosen ? end : start))
    requestAnimationFrame(() => {
      field.focus()
      field.setSelectionRange(start + part.length, start + part.length)
    })
  }
  function handleFocus() {
    isEntered.current = true
  }
  return { insert, field: { ref: area, onFocus: handleFocus } }
}
