import type { Page } from '@playwright/test'
import { expect } from '../service'

/** The shops as other screens open them: by an event, which may name one of them. */
export async function openShops(page: Page, detail?: { shopId: number; focus?: string }) {
  await page.goto('/#orders')
  await expect(page.getByRole('heading', { name: 'Замовлення' }).first()).toBeVisible()
  await page.evaluate((detail) => window.dispatchEvent(new CustomEvent('kordyx:open-shops', { detail })), detail)
  await expect(page.getByRole('dialog', { name: detail ? 'Редагувати ФОП' : 'Магазини' })).toBeVisible()
}
export const editor = (page: Page) => page.getByRole('dialog', { name: 'Редагувати ФОП' })
export const cardOf = (page: Page, title: string) => page.getByRole('region', { name: title, exact: true })
export async function openCard(page: Page, title: string) {
  const card = cardOf(page, title)
  await card.getByRole('button', { name: /^(Змінити|Заповнити|Підключити|Налаштування|Налаштувати)$/ }).click()
  return card
}
