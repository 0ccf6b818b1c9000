/** A dialog that comes by itself takes the focus in the middle of typing, and gives it back. */
export function isTakenByDialog(field: Element, next: EventTarget | null) {
  // A field of the dialog may take the focus before the dialog is known as a layer.
  const dialog = (next as Element | null)?.closest('[aria-modal="true"]')
  return Boolean(dialog && !dialog.contains(field))
}

const interrupted = new WeakSet<Element>()

/**
 * For the `onFocus` of a field whose text gives way to a new one: "3" typed beside an invoice's "1" would sell 13. Half
 * a figure stays when its writer comes back from another window, or from a dialog that came by itself.
 */
export function selectOnEntry({ target }: { target: HTMLInputElement }) {
  if (!interrupted.delete(target)) target.select()
  target.addEventListener(
    'blur',
    ({ relatedTarget }) => {
      // Another window takes the keys, but not the field's place in this one.
      if (target === document.activeElement || isTakenByDialog(target, relatedTarget)) interrupted.add(target)
    },
    { once: true },
  )
}

/** For the `ref` of a field whose text gives way to the next one: a code that was refused, a name that is proposed. */
export function selectAtOnce(field: HTMLInputElement | null) {
  field?.focus()
  field?.select()
}
