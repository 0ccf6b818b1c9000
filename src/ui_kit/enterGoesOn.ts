import type { KeyboardEvent } from 'react'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'

/**
 * For what only a button may send: Enter in a field goes on to the next one. After the last one a phone's keyboard closes,
 * and gives back the button that it covers.
 */
export function enterGoesOn(event: KeyboardEvent<HTMLElement>) {
  const { target: field, currentTarget: place } = event
  if (event.key !== 'Enter' || event.defaultPrevented) return
  // React passes keys on through portals: a dialog opened from here has its own way.
  if (!(field instanceof HTMLInputElement) || !place.contains(field)) return
  event.preventDefault()
  const fields = [...place.querySelectorAll<HTMLElement>('input, select, textarea')]
  const next = fields.slice(fields.indexOf(field) + 1).find((one) => one.checkVisibility() && !one.matches(':disabled'))
  if (next) next.focus()
  else if (NO_AUTO_KEYBOARD) field.blur()
}
