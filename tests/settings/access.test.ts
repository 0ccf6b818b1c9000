import { answer } from '../questions'
import { expect, signIn, test } from '../service'
import { button, openSection } from './settingsPage'

test('a key is shown once, works, and is gone when it is revoked', async ({ page }) => {
  await openSection(page, 'API для інтеграторів')
  await page.getByLabel('Назва ключа').fill(' BAS ')
  await page.keyboard.press('Enter')
  await button(page, 'Читання і запис').click()
  await button(page, 'Створити ключ').click()
  const key = await page.getByLabel('Ваш ключ').inputValue()
  const status = async () =>
    (await page.request.get('/api/v1/me', { headers: { authorization: `Bearer ${key}` } })).status()
  expect(await status()).toBe(200)
  await expect(page.getByRole('listitem').filter({ hasText: 'BAS' }).last()).toContainText('читання і запис')
  expect(await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))).not.toContain(key)
  page.once('dialog', (dialog) => dialog.accept())
  await button(page, 'Відкликати').click()
  await expect(page.getByText('Ключів ще немає.')).toBeVisible()
  await expect(page.getByLabel('Ваш ключ')).toBeHidden()
  expect(await status()).toBe(401)
})

test('an assistant is allowed, found in the log and disconnected', async ({ page }) => {
  await signIn(page)
  await page.goto('/outside')
  await button(page, 'Попросити доступ').click()
  await expect(page.getByRole('heading')).toHaveText('Підключити Claude до Kordyx?')
  await button(page, 'Дозволити').click()
  await button(page, 'Прочитати').click()
  await expect(page.getByRole('status')).toContainText('За тиждень')
  await openSection(page, 'Журнал дій')
  await expect(page.getByText('Запит ШІ-асистента')).toBeVisible()
  await button(page, 'Claude і ChatGPT').click()
  await button(page, 'Відключити').click()
  await answer(page, 'Відключити')
  await expect(page.getByText('Поки нічого не підключено.')).toBeVisible()
})

test('the consent page follows no script, and tells of a missing request', async ({ page }) => {
  await signIn(page)
  await page.route('**/api/oauth/approve', (route) => route.fulfill({ json: { redirect: 'javascript:alert(1)' } }))
  await page.goto('/outside')
  await button(page, 'Попросити доступ').click()
  await button(page, 'Дозволити').click()
  await expect(page.getByRole('alert')).toContainText('адреса недійсна')
  await page.goto('/connect-ai')
  await expect(page.getByRole('alert')).toBeVisible()
  await expect(button(page, 'Дозволити')).toBeHidden()
})
