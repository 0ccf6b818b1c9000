import { type KeyboardEvent, useEffect, useState } from 'react'
import { onNative } from './native'

/** How much of the window the on-screen keyboard hides, in pixels. */
export function useKeyboardHeight(): number {
  const [hidden, setHidden] = useState(0)
  const [reported, setReported] = useState(0)
  useEffect(() => {
    const viewport = window.visualViewport
    const measure = () => viewport && setHidden(Math.round(window.innerHeight - viewport.height - viewport.offsetTop))
    const stops = [
      onNative('Keyboard', 'keyboardWillShow', ({ keyboardHeight }) => setReported(keyboardHeight)),
      onNative('Keyboard', 'keyboardWillHide', () => setReported(0)),
    ]
    measure()
    viewport?.addEventListener('resize', measure)
    viewport?.addEventListener('scroll', measure)
    return () => {
      for (const stop of stops) stop()
      viewport?.removeEventListener('resize', measure)
      viewport?.removeEventListener('scroll', measure)
    }
  }, [])
  return Math.max(0, hidden, reported)
}

/** For a field whose Enter sends nothing: the keyboard gives back what it covers. The app hides its own way to close it. */
export function closeKeyboard({ key, currentTarget: field }: KeyboardEvent<HTMLInputElement>) {
  if (key === 'Enter' && !field.form) field.blur()
}

const KEYBOARD_RISES_MS = 320

/** For a field that has got the focus: once the keyboard is up, it stands in the middle of what is left. */
export function scrollIntoViewSoon(element: Element | null) {
  setTimeout(() => element?.scrollIntoView({ block: 'center', behavior: 'smooth' }), KEYBOARD_RISES_MS)
}
