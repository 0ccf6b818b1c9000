import { MANY_SCREENS, oneForEachStart, openScreen, screens } from '../screens'
import { expect, test } from '../service'
import { lostTexts } from '../typedText'

test.use(MANY_SCREENS)

// Who signs in, buys or signs up leaves with what is typed.
for (const screen of oneForEachStart(screens.filter(({ account }) => account)))
  test(`${screen.key} loses nothing that is typed`, async ({ page }) => {
    await openScreen(page, screen)
    expect(await lostTexts(page)).toEqual([])
  })
