import { MANY_SCREENS, oneForEachStart, openScreen, screens } from '../screens'
import { expect, test } from '../service'
import { lostTexts } from '../typedText'

test.use(MANY_SCREENS)

// Who signs in, buys or signs up leaves with what is typed.
for (const screen of oneForEachStart(screens.filter(({ account }) => account)))
  test(`${screen.key} loses nothing that is typed`, async ({ page }) => {
    await openScreen(page, screen)
    // Pages for a seller's buyers are the server's own.
    if ((await page.locator('#root').count()) === 0) return
    const lost = await lostTexts(page)
    // What is still held there would keep the next test from its page.
    page.removeAllListeners('dialog')
    page.on('dialog', (question) => question.accept().catch(() => {}))
    await page.goto('about:blank').catch(() => {})
    expect(lost).toEqual([])
  })
