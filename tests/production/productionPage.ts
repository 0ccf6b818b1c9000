import type { Page } from '@playwright/test'

export const press = (page: Page, name: string | RegExp) =>
  page.locator('.prod-screen').getByRole('button', { name, exact: true }).last().click()
export const confirmWith = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true }).last().click()
