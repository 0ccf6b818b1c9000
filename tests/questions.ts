import { expect, type Page } from '@playwright/test'

/** Answers a question of our own with its button; "Скасувати" is the way out of each. */
export async function answer(page: Page, name: string) {
  const question = page.locator('.lg-card', { has: page.locator('.kx-question') })
  await expect(question).toBeVisible()
  // Where the button lies under the one that has asked, it takes no press in the first second, nor within one of another.
  await expect(async () => {
    if (await question.isVisible()) await question.getByRole('button', { name, exact: true }).click({ timeout: 500 })
    await expect(question).toBeHidden({ timeout: 500 })
  }).toPass({ intervals: [600] })
}
