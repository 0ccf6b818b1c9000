import { type RefObject, useEffect } from 'react'
import { isCovered } from './layers'
import { strayCodes } from './strayCodes'

export const isField = (element: Element | null) => Boolean(element?.matches('input, textarea, select'))

/** React hears of it too. */
export function typeInto(field: HTMLInputElement, text: string) {
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, text)
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

/**
 * A code scanned right after a press on a button would go to that button, and its Enter would press it again: what is
 * typed outside of every field begins anew in this one. A code scanned into another field, as that of a price, comes
 * here too.
 */
export function useCaughtCodes(field: RefObject<HTMLInputElement | null>) {
  useEffect(() => {
    const hearStray = strayCodes()
    const catchCode = (event: KeyboardEvent) => {
      const [own, active] = [field.current, document.activeElement]
      if (!own || active === own || isCovered(own)) return
      if (active instanceof HTMLInputElement) {
        const stray = hearStray(event, active.value)
        if (!stray) return
        event.preventDefault()
        event.stopPropagation()
        typeInto(active, stray.before)
        own.focus({ preventScroll: true })
        typeInto(own, stray.code)
        own.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
        return
      }
      const isTyped = event.key.length === 1 && event.key !== ' ' && !event.ctrlKey && !event.metaKey && !event.altKey
      if (!isTyped || isField(active)) return
      own.focus({ preventScroll: true })
      own.select()
    }
    window.addEventListener('keydown', catchCode, true)
    return () => window.removeEventListener('keydown', catchCode, true)
  }, [field])
}
