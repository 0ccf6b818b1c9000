import type { Page } from '@playwright/test'
import type { MasterStockRecord } from '@/stock/stock'
import { expect, loseAnswer, test } from '../service'
import { findRow, openStock } from '../stock/stockPage'

async function openPrice(page: Page) {
  await openStock(page)
  const row = await findRow(page, 'NZH-6')
  await row.locator('button[aria-expanded]').first().click()
  const price = row.getByTitle(/повне редагування ціни Prom/).first()
  await price.click()
  return { price, dialog: page.getByRole('dialog', { name: /Ціна і знижка/ }) }
}

test('a typed discount outlives the batch panel and a refusal, and is saved as previewed', async ({ page }) => {
  await page.route('**/api/master-stock?*', async (route) => {
    const answer = await (await route.fetch()).json()
    const items = answer.items.map((row: MasterStockRecord) => ({ ...row, qty: 29, own_qty: 10 }))
    await route.fulfill({ json: { ...answer, items } })
  })
  const { price, dialog } = await openPrice(page)
  await expect(dialog.getByLabel('Базова ціна (₴)')).toBeFocused()
  await page.keyboard.type('1000\n150')
  await expect(dialog.getByText('850 ₴')).toBeVisible()

  await dialog.getByRole('button', { name: 'Партії' }).click()
  await expect(page.locator('[role=dialog]')).toHaveCount(2)
  // What the supplier has besides lies in no batch.
  await expect(page.getByText(/ 10 шт зараз/)).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.locator('[role=dialog]')).toHaveCount(1)

  await page.route('**/api/products/*/price', (route) => route.fulfill({ json: { error: 'Не прийнято' } }), {
    times: 1,
  })
  await dialog.getByRole('button', { name: 'Зберегти' }).click()
  await expect(dialog.getByRole('alert')).toHaveText('Не прийнято')
  await dialog.getByRole('button', { name: 'Зберегти' }).click()
  await expect(dialog).toBeHidden()
  await expect(price).toContainText('850')
})

test('a price whose answer was lost is saved when the marketplace has it', async ({ page }) => {
  const { price, dialog } = await openPrice(page)
  await loseAnswer(page, '**/api/products/*/price')
  await dialog.getByLabel('Базова ціна (₴)').fill('1777')
  await dialog.getByRole('button', { name: 'Зберегти' }).click()
  await expect(dialog).toBeHidden({ timeout: 15_000 })
  await expect(price).toContainText(/1\s?777/)
})

test('a batch that is added beside the price tells of the cards that kept their quantity, and leaves the price as typed', async ({
  page,
}) => {
  const { price, dialog } = await openPrice(page)
  await dialog.getByLabel('Знижка (опційно)').fill('150')
  const refused = { sku: 'NZH-6', errors: ['Prom: майданчик не прийняв кількість'] }
  await page.route('**/api/master-stock/batch', (route) => route.fulfill({ json: refused }))
  await dialog.getByRole('button', { name: 'Партії' }).click()
  const batches = page.getByRole('dialog').last()
  await batches.getByLabel('Кількість').fill('2')
  await batches.getByLabel('Собівартість за шт').first().fill('100')
  // Its row is no longer among those that are out of stock.
  await page.route('**/api/master-stock?*', (route) => route.fulfill({ json: { items: [], total: 0, counts: {} } }))
  await batches.getByRole('button', { name: 'Додати партію' }).click()
  await expect(page.getByText('Prom: майданчик не прийняв кількість')).toBeVisible()
  await expect(price).toHaveCount(0)
  await expect(dialog.getByLabel('Знижка (опційно)')).toHaveValue('150')
})
