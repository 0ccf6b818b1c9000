/*
 * Leaves the workspace by signing out or by choosing another ФОП while the start page is slow to
 * come, and demands that a new document loads even when the history steps back meanwhile. The ways
 * are plain data, and one loop makes a test of each.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../service'

const WAYS: {
  way: string
  width: number
  begin: (page: Page) => Promise<void>
  end: string
  isBackPressed: boolean
}[] = [
  {
    way: 'signing out in the menu, which steps back in the history as it closes',
    width: 390,
    begin: (page) => page.getByRole('button', { name: 'Меню' }).click(),
    end: 'Вийти',
    isBackPressed: false,
  },
  {
    way: 'signing out, and then Back',
    width: 1400,
    begin: (page) => page.evaluate(() => void dispatchEvent(new CustomEvent('kordyx:open-settings', { detail: {} }))),
    end: 'Вийти',
    isBackPressed: true,
  },
  {
    way: 'another ФОП, and then Back',
    width: 1400,
    begin: (page) => page.getByRole('button', { name: /^ФОПи · \d/ }).click(),
    end: 'ФОП Ковальчук О. В.',
    isBackPressed: true,
  },
]
for (const { way, width, begin, end, isBackPressed } of WAYS)
  test(`a slow network keeps nobody on the old page: ${way}`, async ({ page }) => {
    await page.setViewportSize({ width, height: 850 })
    await signIn(page)
    await page.goto('/#tasks')
    await page.getByRole('textbox', { name: 'Нова задача' }).waitFor()
    await page.evaluate(() => {
      // A new hash adds an entry to the history without a new document, so Back has an old page to
      // return to.
      location.hash = '#customers'
    })
    await page.getByRole('searchbox').first().waitFor()
    await begin(page)
    const button = page.getByRole(end === 'Вийти' ? 'button' : 'menuitemradio', { name: end })
    await button.waitFor()

    await page.route(
      ({ pathname }) => pathname === '/',
      async (route) => {
        await new Promise((done) => setTimeout(done, 300))
        // The first may have been called off.
        await route.continue().catch(() => {})
      },
    )
    // Awaited from before the click, so that a quick load cannot be missed.
    const loadedAnew = page.waitForEvent('domcontentloaded')
    // Back comes 150 ms after the click and the start page is held for 300 ms, so it falls into
    // the middle of the navigation. The listener is in the capture phase, where a handler on the
    // button cannot stop the event first.
    if (isBackPressed)
      await page.evaluate(() =>
        addEventListener('click', () => setTimeout(() => history.back(), 150), { once: true, capture: true }),
      )
    await button.click()
    await loadedAnew
    await expect(page.locator('body')).toBeVisible()
  })
