/*
 * Checks three ways in which a new account is led to a missing setting: the notice above the
 * orders, the checklist on the overview and the hint at the till. Each test begins with the same
 * account and shop, made through the API, and then works on the screens as a seller would.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../service'

/**
 * Has to run before a page is opened, so that the first screen already finds the shop and the
 * answered question.
 */
async function signInWithShop(page: Page) {
  const { headers } = await signIn(page, 'new')
  // Whom nobody asked where he sells is still led by the assistant.
  await page.request.post('/api/onboarding/state', { headers, data: { answer: { has_shop: 'none' } } })
  await page.request.post('/api/shops', { headers, data: { name: 'ФОП Бондар' } })
}

test('whoever follows the notice above the orders sets up the sender, and is back at the orders', async ({ page }) => {
  await signInWithShop(page)
  await page.goto('/#orders/all')
  // The mascot, who greets a newcomer, does not lie over that very button.
  await expect(page.getByRole('button', { name: 'Відкрити помічника' })).toBeVisible()
  // The order of these two checks matters: the dialog would also count as hidden before the
  // assistant has been drawn at all.
  await expect(page.getByRole('dialog', { name: 'Помічник Блимаш' })).toBeHidden()
  await page.getByRole('button', { name: 'Додати ключ →' }).click()
  await page.getByLabel('API key').fill('9f8e7d6c5b4a39281706f5e4d3c2b1a0')
  await page.getByRole('button', { name: 'Зберегти ключ' }).click()
  // Saving the key opens the sender's dialog by itself, so nothing is pressed in between.
  const sender = page.getByRole('dialog', { name: 'Нова Пошта' })
  await sender.getByRole('button', { name: 'Приватна особа' }).click()
  await sender.getByRole('region', { name: 'Крок 2' }).getByRole('textbox').fill('Львів')
  await sender.getByRole('button', { name: /Львів/ }).click()
  await sender.getByRole('button', { name: /№3:/ }).click()
  await sender.getByRole('button', { name: 'Готово' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // With key and sender both set, no setup hint may remain above the orders.
  await expect(page.getByRole('list', { name: 'Підказки з налаштування' })).toHaveCount(0)
})

test('a step of the checklist is ticked as soon as it is done', async ({ page }) => {
  await signInWithShop(page)
  await page.goto('/#overview/all')
  const step = page
    .getByRole('region', { name: 'Початок роботи' })
    .getByRole('listitem')
    .filter({ hasText: 'Ключ Нової' })
  await step.getByRole('button', { name: 'Зробити' }).click()
  await page.getByLabel('API key').fill('9f8e7d6c5b4a39281706f5e4d3c2b1a0')
  await page.getByRole('button', { name: 'Зберегти ключ' }).click()
  await expect(page.getByRole('dialog', { name: 'Нова Пошта' })).toBeVisible()
  // Leaving the dialog here keeps the sender unset. The key's step must be ticked all the same,
  // and the sender's step must still be open.
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // A finished step has no button any more. The locator is looked up afresh for each check, so it
  // sees the redrawn list without a reload.
  await expect(step.getByRole('button')).toHaveCount(0)
  // With the key there, the next step begins at the sender itself.
  const next = page.getByRole('listitem').filter({ hasText: 'Відправник Нової Пошти' })
  await next.getByRole('button', { name: 'Зробити' }).click()
  await expect(page.getByRole('dialog', { name: 'Нова Пошта' })).toBeVisible()
})

test('a till without requisites leads to the card where they are typed', async ({ page }) => {
  await signInWithShop(page)
  await page.goto('/#pos')
  // The hint must not only open the settings but also put the cursor in the first field to be
  // typed.
  await page.getByRole('button', { name: /«Реквізити для оплати»/ }).click()
  await expect(page.getByLabel('ФІО / назва')).toBeFocused()
})
