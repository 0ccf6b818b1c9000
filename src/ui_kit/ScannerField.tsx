import { type KeyboardEvent, useEffect, useRef } from 'react'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { isCovered } from './layers'
import { isField, useCaughtCodes } from './useCaughtCodes'
import './ScannerField.css'

const REFOCUS_MS = 700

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

  useCaughtCodes(field)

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
