import type { KeyboardEvent } from 'react'

/** For what only a button may send: Enter in a field goes on to the next one. */
export function enterGoesOn(event: KeyboardEvent<HTMLElement>) {
  const { target: field, currentTarget: place } = event
  if (event.key !== 'Enter' || event.defaultPrevented) return
  // React passes keys on through portals: a dialog opened from here has its own way.
  if (!(field instanceof HTMLInputElement) || !place.contains(field)) return
  event.preventDefault()
  const fields = [...place.querySelectorAll<HTMLElement>('input, select, textarea')]
  fields
    .slice(fields.indexOf(field) + 1)
    .find((one) => one.checkVisibility() && !one.matches(':disabled'))
    ?.focus()
}
