import { readFileSync } from 'node:fs'
import { answer } from '../questions'
import { expect, test } from '../service'
import { button, dialog, findRow, fromMenu, openStock } from './stockPage'

test('ending discounts are renewed, and costs from a file come back in the export', async ({ page }) => {
  const running = [{ entity: 'products' }]
  await page.route('**/api/sync/state', (route) => route.fulfill({ json: { is_syncing: true, running } }))
  await openStock(page)
  await button(page, /^Ще \d/).click()
  await button(page, 'Продовжити →').click()
  await answer(page, 'Відновити')
  await expect(page.getByText('знижок закінчуються')).toHaveCount(0)

  const buffer = Buffer.from('Артикул;Собівартість\nORG-STL;123,45\nНЕМА;5')
  await page
    .locator('.stock-screen > input[type="file"]')
    .setInputFiles({ name: 'costs.csv', mimeType: 'text/csv', buffer })
  await answer(page, 'Замінити')
  await expect(
    page.getByText('оновлено 1, артикулів не знайдено: 1 (товари ще завантажуються: згодом надішліть файл ще раз)'),
  ).toBeVisible()
  const download = page.waitForEvent('download')
  await fromMenu(page, 'Експорт складу')
  expect(readFileSync(await (await download).path(), 'utf8')).toMatch(/ORG-STL.*123[.,]45/)

  // The brand is kept as it is typed: nothing is asked about it.
  await fromMenu(page, 'Вигрузка товарів у XML')
  await dialog(page).getByLabel('Бренд').fill('Дім')
  await expect(dialog(page).getByRole('link')).toHaveAttribute('href', /brand=%D0%94/)
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('without a shared stock a card is changed alone, and one number for differing cards asks first', async ({
  page,
}) => {
  const { headers } = await openStock(page)
  await page.request.post('/api/master-stock/sync-confirm', { headers, data: { enable: false } })
  await page.reload()
  const row = await findRow(page, 'BZB-40')
  await button(row, /Бізіборд/).click()
  await button(row, 'Змінити залишок лише на цій картці').first().click()
  await expect(row.getByLabel('Залишок на картці')).toBeFocused()
  await page.keyboard.type('-1\n')
  await expect(row.getByRole('alert')).toHaveText('Вкажіть кількість від 0')
  await row.getByLabel('Залишок на картці').fill('55')
  await page.keyboard.press('Enter')
  await expect(row.getByText('залишок 55')).toHaveCount(1)

  await button(page, 'Спільний склад: вимкнено').click()
  await button(page, 'Змінити').last().click()
  await dialog(page)
    .getByRole('radio', { name: /Спільний склад/ })
    .check()
  await dialog(page).getByText('Показати товари').click()
  await expect(dialog(page).getByRole('listitem').filter({ hasText: 'BZB-40' })).toContainText(' 55')
  await button(dialog(page), 'Скасувати').click()

  await row.qty.click()
  await page.keyboard.type('6\n')
  await button(dialog(page), 'Поставити 6 на всіх').click()
  await expect(page.getByText('BZB-40: 6 шт на всіх картках')).toBeVisible()
  await expect(row.getByText('залишок 55')).toHaveCount(0)
})

test('the bar renews the discounts on view, and a card of Kasta takes its own prices', async ({ page }) => {
  await openStock(page)
  await button(page, 'Фільтри').click()
  await button(dialog(page), 'Знижки ≤3 дні').click()
  await page.keyboard.press('Escape')
  await expect(page.locator('.stock-table > ul[aria-busy="true"]')).toHaveCount(0)
  const failed = [{ product_id: 1, error: 'Prom не відповідає' }]
  await page.route('**/bulk-extend-discount', (route) => route.fulfill({ json: { queued: 0, failed } }), { times: 1 })
  await button(page, '+7 дн').click()
  await answer(page, 'Продовжити')
  await expect(page.getByText('Знижки не продовжено. Помилок: 1 — Prom не відповідає')).toBeVisible()
  await button(page, '+30 дн').click()
  await answer(page, 'Продовжити')
  await expect(page.getByText('Знижки продовжено +30 днів (всі ФОПи). Помилок: 0')).toBeVisible()
  await button(page, 'Скинути фільтр').click()

  await findRow(page, 'VSH-M')
  const row = page.locator('.stock-row').filter({ hasText: 'Артикул VSH-M' }).first()
  await row.locator('.stock-name > button').click()
  const price = row.getByTitle('редагування 3 цін Kasta').first()
  await price.click()
  await expect(dialog(page).getByLabel('Ціна продажу (грн)', { exact: true })).toBeFocused()
  await page.keyboard.type('9499,90')
  await dialog(page).getByLabel('Стара ціна').fill('450')
  await expect(button(dialog(page), 'Зберегти в Kasta')).toBeDisabled()
  await dialog(page).getByLabel('Стара ціна').fill('')
  await button(dialog(page), 'Зберегти в Kasta').click()
  await expect(price).toContainText(/9\s?500/)
})
