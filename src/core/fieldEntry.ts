/** A dialog that comes by itself takes the focus in the middle of typing, and gives it back. */
export function isTakenByDialog(field: Element, next: EventTarget | null) {
  // A field of the dialog may take the focus before the dialog is known as a layer.
  const dialog = (next as Element | null)?.closest('[aria-modal="true"]')
  return Boolean(dialog && !dialog.contains(field))
}

/** A longer number is a name, as a card's: people correct one of its signs. */
const isShort = (text: string) => text.replace(/\D/g, '').length < 8

function isReplaced({ dataset, type, inputMode, value }: HTMLInputElement) {
  if (dataset.replaced) return dataset.replaced === 'true'
  return (type === 'number' || /numeric|decimal/.test(inputMode)) && isShort(value)
}

const interrupted = new WeakSet<Element>()

/**
 * A pointer puts the cursor beside the figure that stands in a field: "3" typed beside an invoice's "1" would sell 13.
 * So a field of figures is selected as it is entered, by whatever way, and so is one with `data-replaced`; `false`
 * there spares what is written on. Half a figure stays when its writer comes back from another window, or from a dialog
 * that came by itself.
 */
export function selectFigures() {
  window.addEventListener('focusin', ({ target }) => {
    if (!(target instanceof HTMLInputElement) || !isReplaced(target)) return
    if (!interrupted.delete(target)) target.select()
    target.addEventListener(
      'blur',
      ({ relatedTarget }) => {
        // Another window takes the keys, but not the field's place in this one.
        if (target === document.activeElement || isTakenByDialog(target, relatedTarget)) interrupted.add(target)
      },
      { once: true },
    )
  })
}
