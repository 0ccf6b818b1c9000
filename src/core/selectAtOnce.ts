/** For the `ref` of a field whose text gives way to the next one: a code that was refused, a name that is proposed. */
export function selectAtOnce(field: HTMLInputElement | null) {
  field?.focus()
  field?.select()
}

/** The same, where the cursor stands in one of several such fields: it stays there. */
export function selectIfActive(field: HTMLInputElement | null) {
  if (field && field === document.activeElement) field.select()
}
