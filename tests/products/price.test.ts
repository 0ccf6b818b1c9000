import { expect, test } from '../service'
import { findRow, openStock } from '../stock/stockPage'

test('a typed discount outlives the batch panel and a refusal, and is saved as previewed', async ({ page }) => {
  await openStock(page)
  const row = await findRow(page, 'NZH-6')
  await row.locator('button[aria-expanded]').first().click()
  const price = row.getByTitle(/повне редагування ціни Prom/).first()
  await price.click()
  const dialog = page.getByRole('dialog', { name: /Ціна і знижка/ })
  await dialog.getByLabel('Базова ціна (₴)').fill('1000')
  await dialog.getByLabel('Знижка (опційно)').fill('150')
  await expect(dialog.getByText('850 ₴')).toBeVisible()

  await dialog.getByRole('button', { name: 'Партії' }).click()
  await expect(page.locator('[role=dialog]')).toHaveCount(2)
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
