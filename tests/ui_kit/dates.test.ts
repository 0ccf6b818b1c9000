import { expect, test } from './gallery'

test.beforeEach(async ({ page }) => {
  // In Kyiv the second of March has begun; by UTC it is still the first.
  await page.clock.setFixedTime('2026-03-01T22:30:00Z')
  await page.goto('/kit.html?only=dates')
})

test('a period of own days, picked in any order and by the keyboard too', async ({ page }) => {
  const period = page.getByRole('group', { name: 'Період' }).first()
  await period.getByTitle('Свій діапазон дат').click()
  const box = page.getByRole('dialog', { name: 'Свій діапазон' })
  await expect(box).toContainText('Від: 23.02.2026До: 02.03.2026')
  // The page may stand open until the next day.
  await page.keyboard.press('Escape')
  await page.clock.setFixedTime('2026-03-02T22:30:00Z')
  await period.getByTitle('Свій діапазон дат').click()
  await expect(box).toContainText('Від: 24.02.2026До: 03.03.2026')
  await expect(box.locator('[aria-current="date"]')).toHaveCount(0)
  await box.getByRole('button', { name: 'Наступний місяць' }).click()
  await expect(box.locator('[aria-current="date"]')).toHaveText('3')

  await box.getByRole('button', { name: /^п.ятниця, 20 березня/ }).click()
  await expect(box.getByRole('button', { name: 'Застосувати' })).toBeDisabled()
  await box.getByRole('button', { name: /20 березня/ }).focus()
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('ArrowLeft')
  await page.keyboard.press('Enter')
  await expect(box.locator('[aria-pressed="true"]')).toHaveCount(9)
  await box.getByRole('button', { name: 'Застосувати' }).click()
  await expect(period.getByTitle('Свій діапазон дат')).toHaveText('12.03–20.03')

  await period.getByTitle('Свій діапазон дат').click()
  await box.getByRole('button', { name: 'Скинути' }).click()
  await expect(period.getByRole('button', { name: '30д', exact: true })).toHaveAttribute('aria-pressed', 'true')
})

test('a day beyond the bounds is not taken', async ({ page }) => {
  const field = page.getByRole('button', { name: 'Дата платежу' })
  await expect(field).toHaveText('02.03.2026')
  await field.click()
  const box = page.getByRole('dialog', { name: 'Дата платежу' })
  await expect(box).toContainText('Не пізніше 02.03.2026.')
  await box.getByRole('button', { name: /\s3 березня/ }).click()
  await expect(field).toHaveText('02.03.2026')
  await box.getByRole('button', { name: /\s1 березня/ }).click()
  await expect(box).toHaveCount(0)
  await expect(field).toHaveText('01.03.2026')
})

test('a date shows its parts while it is typed, and then stands there the Ukrainian way', async ({ page }) => {
  const field = page.getByLabel('Термін')
  const written = page.locator('.kx-date-field > span')
  await expect(written).toHaveText('02.03.2026')
  await field.press('ArrowUp')
  await expect(field).toHaveCSS('opacity', '1')
  await expect(written).toBeHidden()
  await field.blur()
  await expect(field).toHaveCSS('opacity', '0')
  await expect(written).toBeVisible()
})

test('a refused export tells the status and the reason', async ({ page }) => {
  await page.route('**/api/no-such-address', (route) =>
    route.fulfill({ status: 409, json: { detail: 'Немає замовлень за цей період' } }),
  )
  const told = page.waitForEvent('dialog')
  const press = page.getByRole('button', { name: 'Відмова сервера' }).click()
  const dialog = await told
  expect(dialog.message()).toBe('Помилка експорту: 409\nНемає замовлень за цей період')
  await dialog.accept()
  await press
  await expect(page.getByRole('button', { name: 'Відмова сервера' })).toBeEnabled()
})
