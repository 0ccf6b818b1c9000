import type { Locator, Page } from '@playwright/test'

/** A search or a filter only asks what is to be shown. */
const FIELDS =
  'textarea, input:not([type="search"], [inputmode="search"], [role="combobox"], [type="checkbox"], [type="radio"], [type="file"], [type="range"], [type="color"], [readonly])'

const TEXT = 'Zq7'
/** By the field's name, type or keyboard, a text that fits. */
const MARKS: Record<string, string> = {
  // Taken over as soon as it is a colour; half of one is nothing to keep.
  'Код кольору': '#173945',
  date: '2026-03-07',
  time: '07:07',
  'datetime-local': '2026-03-07T07:07',
  number: '7193',
  numeric: '7193',
  decimal: '7193',
  tel: '0671937193',
}

/** Whether the browser would ask before it closes the tab. */
export const isTabHeld = (page: Page) =>
  page.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true })))

/**
 * Types into each field on top of the page and looks whether the browser would ask before it closes the tab; then leaves
 * by each way that the place offers, and stays when it is asked. Tells where something typed would be gone.
 */
export async function lostTexts(page: Page): Promise<string[]> {
  const dialog = page.locator('[aria-modal="true"]:visible').last()
  const isInDialog = (await dialog.count()) > 0
  const fields = (isInDialog ? dialog : page.locator('body')).locator(FIELDS).filter({ visible: true })
  const isHeld = () => isTabHeld(page)
  // What the screen's own steps have typed would answer for every field.
  if ((await fields.count()) === 0 || (await isHeld())) return []

  const sent: string[] = []
  page.on('request', (request) => sent.push(request.postData() ?? ''))
  // What saves itself, as a note does, may take a second.
  const isSaved = async (mark: string) => {
    for (let turn = 0; turn < 15; turn++) {
      if (sent.some((body) => body.includes(mark))) return true
      await page.waitForTimeout(100)
    }
    return false
  }

  const lost: string[] = []
  let typed: { field: Locator; mark: string } | undefined
  for (const field of await fields.all()) {
    const about = await describe(field)
    if (!about) continue
    const { name, kind, text } = about
    const mark = MARKS[name] ?? MARKS[kind] ?? TEXT
    if (!(await fill(field, mark))) continue
    if (!(await isHeld()) && !(await isStored(page, mark)) && !(await isSaved(mark))) lost.push(name)
    else typed ??= { field, mark }
    await fill(field, text)
  }

  if (!typed) return lost
  const { field } = typed
  // What saves itself has the first text already, and rightly sends nothing.
  const mark = typed.mark === TEXT ? 'Zq8' : typed.mark
  sent.length = 0
  // In its own time: a text that never got there would look lost.
  await field.fill(mark)
  // The steps may have said yes to everything.
  page.removeAllListeners('dialog')
  page.on('dialog', (question) => question.dismiss().catch(() => {}))
  const ways = isInDialog ? { Escape: () => page.keyboard.press('Escape'), ...WAYS } : WAYS
  for (const [way, leave] of Object.entries(ways)) {
    await leave(page)
    // A text that waits for its record is held when its field is gone; a tag saves itself when its field is left.
    if (!(await isHeld()) && !(await isStored(page, mark)) && !(await isSaved(mark))) return [...lost, way]
  }
  return lost
}

const WAYS = {
  'the settings': (page: Page) =>
    page.evaluate(() => dispatchEvent(new CustomEvent('kordyx:open-settings', { detail: { section: 'security' } }))),
  'another page': (page: Page) =>
    page.evaluate(
      () =>
        new Promise((answered) => {
          // Who refuses writes the old address back, which would interrupt whatever the browser opens next.
          addEventListener('hashchange', () => answered(null), { once: true })
          location.hash = location.hash.startsWith('#customers') ? '#tasks' : '#customers'
        }),
    ),
}

const describe = (field: Locator) =>
  field
    .evaluate(
      (one: HTMLInputElement) => {
        if (one.disabled || one.closest('[inert]')) return null
        const form = one.closest('form')
        // Outside of a form, a day only says what is shown, or what the button beside it does.
        if (one.type === 'date' && !form && !one.closest('[aria-modal="true"]')) return null
        // What a form holds by itself begins with its text: a day chosen before goes with the form.
        const isHeldByDialog = one.closest('[data-kept], [aria-modal="true"]')?.matches('[aria-modal="true"]')
        if (one.type.startsWith('date') && !isHeldByDialog && form?.querySelector('input')?.value === '') return null
        return {
          name: one.ariaLabel || one.labels?.[0]?.textContent || one.placeholder || one.outerHTML.slice(0, 100),
          kind: one.type in { text: 1, textarea: 1 } ? one.inputMode : one.type,
          text: one.value,
        }
      },
      undefined,
      { timeout: 1_000 },
    )
    .catch(() => null)

const fill = (field: Locator, text: string) =>
  field.fill(text, { timeout: 1_000 }).then(
    () => true,
    () => false,
  )
const isStored = (page: Page, mark: string) =>
  page.evaluate((text) => Object.values(localStorage).some((stored) => stored.includes(text)), mark)
