import { type RefObject, useEffect } from 'react'
import { isCovered } from './layers'
import { isSign, strayCodes } from './strayCodes'

export const isField = (element: Element | null) => Boolean(element?.matches('input, textarea, select'))

/** React hears of it too. */
export function typeInto(field: HTMLInputElement, text: string) {
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, text)
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

/** As if the code had been scanned there. */
export function scanInto(field: HTMLInputElement, code: string) {
  field.focus({ preventScroll: true })
  typeInto(field, code)
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
}

/**
 * A code scanned right after a press on a button would go to that button, and its Enter would press it again: what is
 * typed outside of every field begins anew in this one. A code scanned into another field, as that of a price, comes
 * here too. Where `keepsText`, it takes the place of a name that was searched before.
 */
export function useCaughtCodes(field: RefObject<HTMLInputElement | null>, keepsText = false) {
  useEffect(() => {
    const hearCode = strayCodes()
    const catchCode = (event: KeyboardEvent) => {
      const [own, active] = [field.current, document.activeElement]
      if (!own || isCovered(own)) return
      const isTyping = active instanceof HTMLInputElement
      const isSearch = !isTyping || active === own || active.type === 'search'
      const scanned = hearCode(event, isTyping ? active.value : '', isSearch)
      if (!isTyping) {
        if (!isSign(event) || event.key === ' ' || isField(active)) return
        own.focus({ preventScroll: true })
        return own.select()
      }
      if (!scanned) return
      if (active === own) return keepsText && scanned.before ? typeInto(own, scanned.code) : undefined
      event.preventDefault()
      event.stopPropagation()
      typeInto(active, scanned.before)
      scanInto(own, scanned.code)
    }
    window.addEventListener('keydown', catchCode, true)
    return () => window.removeEventListener('keydown', catchCode, true)
  }, [field, keepsText])
}
