import type { KeyboardEvent } from 'react'

/** For a form whose sending can't be undone: only its button sends, and Enter in a field goes on to the next one. */
export function enterGoesOn(event: KeyboardEvent<HTMLFormElement>) {
  const { currentTarget: form, target: field } = event
  if (event.key !== 'Enter' || event.defaultPrevented) return
  if (!(field instanceof HTMLInputElement) || field.form !== form) return
  event.preventDefault()
  const fields = [...form.querySelectorAll<HTMLElement>('input, select, textarea')]
  fields
    .slice(fields.indexOf(field) + 1)
    .find((one) => one.checkVisibility() && !one.matches(':disabled'))
    ?.focus()
}
