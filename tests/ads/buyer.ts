import { expect, type Page } from '@playwright/test'

/** Opens a landing on a phone and fills its form, short of sending it. */
export async function fillOrderForm(buyer: Page, address: string) {
  await buyer.setViewportSize({ width: 390, height: 844 })
  await buyer.goto(address)
  await buyer.getByLabel('Імʼя та прізвище').fill('Ірина Коваль')
  await buyer.getByLabel('Телефон').fill('0675554433')
  await buyer.getByLabel('Місто').fill('Льв')
  await buyer.getByRole('button', { name: /Львів/ }).last().click()
  const branch = buyer.getByLabel('Відділення Нової Пошти')
  await buyer.getByRole('button', { name: /№1\D/ }).first().waitFor()
  // Enter takes only what was looked for.
  await branch.press('Enter')
  await expect(branch).toHaveValue('')
  await branch.fill('5')
  await buyer.getByRole('button', { name: /№5\D/ }).first().waitFor()
  // Whoever has typed a number whole goes on without a look at the list.
  await buyer.getByLabel('Телефон').click()
  await expect(branch).toHaveValue(/№5\D/)
}
