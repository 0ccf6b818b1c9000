import type { Page } from '@playwright/test'
import { expect } from '../service'

/** The shops as other screens open them: by an event, which may name one of them. */
export async function openShops(page: Page, detail?: { shopId: number; focus?: string }) {
  await page.goto('/#orders')
  const dialog = page.getByRole('dialog', { name: detail ? 'Редагувати ФОП' : 'Магазини' })
  // Nobody hears the event before the workspace is there.
  await expect(async () => {
    await page.evaluate((detail) => window.dispatchEvent(new CustomEvent('kordyx:open-shops', { detail })), detail)
    await expect(dialog).toBeVisible({ timeout: 3_000 })
  }).toPass()
  return dialog
}
export const editor = (page: Page) => page.getByRole('dialog', { name: 'Редагувати ФОП' })
export const cardOf = (page: Page, title: string) => page.getByRole('region', { name: title, exact: true })
export async function openCard(page: Page, title: string) {
  const card = cardOf(page, title)
  await card.getByRole('button', { name: /^(Змінити|Заповнити|Підключити|Налаштування|Налаштувати)$/ }).click()
  return card
}
