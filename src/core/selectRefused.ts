/** For the `ref` of a code that was refused: the next one takes its place. */
export function selectRefused(field: HTMLInputElement | null) {
  field?.focus()
  field?.select()
}
