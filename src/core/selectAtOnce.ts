/** For the `ref` of a field whose text gives way to the next one: a code that was refused, a name that is proposed. */
export function selectAtOnce(field: HTMLInputElement | null) {
  field?.focus()
  field?.select()
}

/** For a text that is written on: a browser puts the cursor before one that came with its field. */
export function focusAtEnd(field: HTMLTextAreaElement | null, options?: FocusOptions) {
  field?.focus(options)
  field?.setSelectionRange(field.value.length, field.value.length)
}

/** As `selectAtOnce`, where the cursor stands in one of several such fields: it stays there. */
export function selectIfActive(field: HTMLInputElement | null) {
  if (field && field === document.activeElement) field.select()
}
