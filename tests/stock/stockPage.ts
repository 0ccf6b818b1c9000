import type { Page } from '@playwright/test'
import type { DemoAccount } from '../../service/core/accounts'
import { expect, signIn } from '../service'

export const dialog = (page: Page) => page.getByRole('dialog').last()
export const button = (place: Pick<Page, 'getByRole'>, name: string | RegExp) => place.getByRole('button', { name })

export async function openStock(page: Page, account?: DemoAccount) {
  const me = await signIn(page, account)
  await page.goto('/#stock')
  await expect(page.locator('.stock-row').first()).toBeVisible()
  return me
}

export async function findRow(page: Page, sku: string) {
  await page.getByPlaceholder('Пошук: артикул або назва').fill(sku)
  await expect(page.locator('.stock-table > ul[aria-busy="false"] > li').first()).toContainText(sku)
  const row = page.locator('.stock-row').first()
  return Object.assign(row, { qty: row.getByTitle('Змінити залишок', { exact: true }) })
}

export async function fromMenu(page: Page, name: string) {
  await button(page.locator('.stock-head'), /^Ще$/).click()
  await page.getByRole('menuitem', { name }).click()
}

export const chooseTable = (page: Page, text: string) =>
  dialog(page)
    .locator('input[type="file"]')
    .setInputFiles({ name: 'table.csv', mimeType: 'text/csv', buffer: Buffer.from(text) })
