/** Writing directions, joints and soft hyphens; emoji need the joiner U+200D. */
const UNSEEN = /[\u00ad\u200b\u200e\u200f\u202a-\u202e\u2060-\u2069\ufeff]/g

/**
 * A phone number copied from an iPhone's contacts or from WhatsApp has marks around it that nobody sees: no search would
 * find it, and no check pass what it stands in. They are left out as a text is pasted. In texts from a Mac or a PDF the
 * "й" is often an "и" with a mark of its own: it becomes one letter, as everybody types it.
 */
export function cleanPasted() {
  window.addEventListener('paste', (event) => {
    if (event.defaultPrevented) return
    const pasted = event.clipboardData?.getData('text/plain') ?? ''
    const clean = pasted.replace(UNSEEN, '').normalize()
    // The browser's own way: it keeps the cursor and the steps back, and the field's owner hears of it.
    if (clean !== pasted && document.execCommand('insertText', false, clean)) event.preventDefault()
  })
}
