import type { Page } from '@playwright/test'

/** A scanner types into whatever has the focus, and quicker than any hand. */
export const scanCode = (page: Page, code: string) =>
  page.evaluate(async (signs) => {
    // Whoever has typed needs a moment to take it up: signs that come sooner may be a part of its code.
    await new Promise((done) => setTimeout(done, 450))
    // An event's time is that of its making: so they stay close together on a busy machine too.
    const presses = [...signs, 'Enter'].map(
      (key) => new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }),
    )
    for (const press of presses)
      if (document.activeElement?.dispatchEvent(press) && press.key !== 'Enter')
        document.execCommand('insertText', false, press.key)
  }, code)
