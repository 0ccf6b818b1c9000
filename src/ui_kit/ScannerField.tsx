import { type KeyboardEvent, useEffect, useRef } from 'react'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { isCovered } from './layers'
import './ScannerField.css'

const REFOCUS_MS = 700
const isField = (element: Element | null) => Boolean(element?.matches('input, textarea, select'))

interface Props {
  /** Off while the camera reads. */
  isWaiting?: boolean
  label?: string
  placeholder?: string
  onCode: (text: string) => void
}
/** A scanner types the code and ends it with Enter, so the field keeps the focus whenever nobody needs it elsewhere. */
export function ScannerField({
  isWaiting = true,
  label = 'Код товару',
  placeholder = '⌨ Сканер: пікай сюди (або введи код + Enter)',
  onCode,
}: Props) {
  const field = useRef<HTMLInputElement>(null)
  const wasChosen = useRef(!NO_AUTO_KEYBOARD)

  useEffect(() => {
    if (!isWaiting) return
    const takeFocus = () => {
      const active = document.activeElement
      // Whoever walks through the buttons by keyboard keeps the place.
      const isWalking = active?.matches('button:focus-visible, a:focus-visible')
      if (isCovered(field.current)) return
      if (wasChosen.current && !isField(active) && !isWalking) field.current?.focus({ preventScroll: true })
    }
    takeFocus()
    const timer = setInterval(takeFocus, REFOCUS_MS)
    return () => clearInterval(timer)
  }, [isWaiting])

  useEffect(() => {
    // A code scanned right after a press on a button would go to that button, and its Enter would press it again.
    const catchCode = (event: globalThis.KeyboardEvent) => {
      const isTyped = event.key.length === 1 && event.key !== ' ' && !event.ctrlKey && !event.metaKey && !event.altKey
      if (isTyped && !isField(document.activeElement) && !isCovered(field.current))
        field.current?.focus({ preventScroll: true })
    }
    window.addEventListener('keydown', catchCode, true)
    return () => window.removeEventListener('keydown', catchCode, true)
  }, [])

  function handleKey(event: KeyboardEvent<HTMLInputElement>) {
    if (event.key !== 'Enter') return
    event.preventDefault()
    const text = event.currentTarget.value
    event.currentTarget.value = ''
    onCode(text)
  }
  return (
    <input
      ref={field}
      className="lg-input kx-scan-field"
      aria-label={label}
      placeholder={placeholder}
      autoComplete="off"
      autoCapitalize="off"
      spellCheck={false}
      enterKeyHint="done"
      data-kept
      onFocus={() => {
        wasChosen.current = true
      }}
      onKeyDown={handleKey}
    />
  )
}
