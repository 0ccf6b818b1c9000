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

/** Writing directions, joints and soft hyphens; emoji need the joiner U+200D. */
const UNSEEN = /[\u00ad\u200b\u200e\u200f\u202a-\u202e\u2060-\u2069\ufeff]/g

/**
 * A phone number copied from an iPhone's contacts or from WhatsApp has marks around it that nobody sees: no search would
 * find it, and no check pass what it stands in. They are left out as a text is pasted.
 */
export function cleanPasted() {
  window.addEventListener('paste', (event) => {
    if (event.defaultPrevented) return
    const pasted = event.clipboardData?.getData('text/plain') ?? ''
    const clean = pasted.replace(UNSEEN, '')
    // The browser's own way: it keeps the cursor and the steps back, and the field's owner hears of it.
    if (clean !== pasted && document.execCommand('insertText', false, clean)) event.preventDefault()
  })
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
