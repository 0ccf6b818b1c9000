import { type RefObject, useEffect } from 'react'
import { isCovered } from './layers'

export const isField = (element: Element | null) => Boolean(element?.matches('input, textarea, select'))

/**
 * A code scanned right after a press on a button would go to that button, and its Enter would press it again: what is
 * typed outside of every field begins anew in this one.
 */
export function useCaughtCodes(field: RefObject<HTMLInputElement | null>) {
  useEffect(() => {
    const catchCode = (event: KeyboardEvent) => {
      const isTyped = event.key.length === 1 && event.key !== ' ' && !event.ctrlKey && !event.metaKey && !event.altKey
      if (!isTyped || isField(document.activeElement) || isCovered(field.current)) return
      field.current?.focus({ preventScroll: true })
      field.current?.select()
    }
    window.addEventListener('keydown', catchCode, true)
    return () => window.removeEventListener('keydown', catchCode, true)
  }, [field])
}
