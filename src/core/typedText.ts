import { use, useCallback } from 'react'
import { addUnsaved, type Place, PlaceContext } from './unsaved'

const TEXT_FIELD =
  'textarea, .kx-dialog-form select, input:not([type="search"], [inputmode="search"], [role="combobox"], [type="checkbox"], [type="radio"], [type="file"], [type="range"])'
type TextField = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement

/** A date or time takes the focus anew when it is chosen, before it tells of its value: React's attribute has the old one. */
const textOf = (field: TextField | null) =>
  (field instanceof HTMLInputElement && /^(date|time|month)/.test(field.type) ? field.defaultValue : field?.value) ?? ''

/**
 * Whatever is typed into the fields of an element is unsaved, as long as it is there and differs from what stood there
 * before. Searches don't count, nor does what lies in `data-kept`: that saves itself when it is left, or waits.
 */
export function watchTypedText(element: HTMLElement, place: Place): () => void {
  const before = new Map<TextField, string>()
  const fieldOf = ({ target }: { target: EventTarget | null }) =>
    target instanceof Element && target.matches(TEXT_FIELD) ? (target as TextField) : null
  let text = textOf(fieldOf({ target: document.activeElement }))
  const part = {
    place,
    isUnsaved: () =>
      [...before].some(
        ([field, text]) => field.isConnected && field.value !== text && !field.closest('[data-kept="true"]'),
      ),
  }
  let remove = () => {}
  const listeners = new AbortController()
  const { signal } = listeners
  element.addEventListener('focusin', (event) => (text = textOf(fieldOf(event))), { signal })
  element.addEventListener(
    'input',
    (event) => {
      const field = fieldOf(event)
      if (!field) return
      if (!before.has(field)) before.set(field, text)
      remove = addUnsaved(part)
    },
    { signal },
  )
  return () => {
    listeners.abort()
    remove()
  }
}

/** The `ref` of a form on a page that goes, or empties its fields, once it is saved. */
export function useUnsavedText() {
  const place = use(PlaceContext)
  return useCallback((form: HTMLElement | null) => (form ? watchTypedText(form, place) : undefined), [place])
}
