import type { Page } from '@playwright/test'

/** A scanner types into whatever has the focus, and quicker than any hand. It may falter after the first sign. */
export const scanCode = (page: Page, code: string, falterMs = 0) =>
  page.evaluate(
    async ([signs, falterMs]) => {
      const wait = (ms: number) => new Promise((done) => setTimeout(done, ms))
      const press = (key: string) => new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
      // Whoever has typed needs a moment to take it up: signs that come sooner may be a part of its code.
      await wait(450)
      // An event's time is that of its making: so they stay close together on a busy machine too.
      const first = press(signs[0] ?? '')
      if (falterMs) await wait(falterMs)
      const others = [...signs.slice(1), 'Enter'].map(press)
      for (const one of [first, ...others])
        if (document.activeElement?.dispatchEvent(one) && one.key !== 'Enter')
          document.execCommand('insertText', false, one.key)
    },
    [code, falterMs] as const,
  )
