import { expect, type Locator, type Page } from '@playwright/test'

const questionOn = (page: Page) => page.locator('.lg-card', { has: page.locator('.kx-question') })
async function press(button: Locator) {
  // Where the button lies under the one that has asked, it takes no press in the first second, nor within one of another.
  await expect(async () => {
    if (await button.isVisible()) await button.click({ timeout: 500 })
    // Another question may follow at once.
    await expect(button).toBeHidden({ timeout: 500 })
  }).toPass({ intervals: [600] })
}

/** Answers a question of our own with its button; "Скасувати" is the way out of each. */
export async function answer(page: Page, name: string) {
  await expect(questionOn(page)).toBeVisible()
  await press(questionOn(page).getByRole('button', { name, exact: true }))
}

/** For a test that is about what comes after them: each question gets its button as it comes, and may lead to the next. */
export const agreeToAll = (page: Page) =>
  page.addLocatorHandler(page.locator('.kx-question'), () => press(questionOn(page).getByRole('button').last()), {
    noWaitAfter: true,
  })
