import { expect, signIn, test } from '../service'

test('the legal pages open for a signed-in seller, without their markup', async ({ page }) => {
  await signIn(page, 'owner')
  await page.goto('/terms')
  await expect(page.getByRole('heading', { level: 4, name: '4.1. Виконавець зобовʼязується' })).toBeVisible()
  await expect(page.getByRole('main')).not.toContainText(/\*\*|##/)
  await expect(page.locator('link[rel=canonical]')).toHaveAttribute('href', /\/terms$/)
})

test('a deletion request is found by its code, and a slow earlier check changes nothing', async ({ page }) => {
  const result = page.getByRole('status')
  async function check(code: string) {
    await page.getByRole('textbox').fill(code)
    await page.getByRole('button', { name: 'Перевірити / Check' }).click()
  }
  await page.goto('/data-deletion/?code=demo-completed')
  await expect(result).toHaveText('Дані видалено / Data deleted · 2026-10-15')
  await page.route('**/status?code=broken', (route) => route.fulfill({ status: 500 }))
  await check('broken')
  await expect(result).toContainText('Помилка, спробуйте пізніше')

  await page.route('**/status?code=late', async (route) => {
    await expect(result).toHaveText('pending')
    await route.continue()
  })
  const late = page.waitForEvent('requestfinished', (request) => request.url().endsWith('late'))
  await check('late')
  await check('demo-pending')
  await late
  await expect(result).toHaveText('pending')
  await check('unknown')
  await expect(result).toContainText('Запит із таким кодом не знайдено')
})

test('the blog tells of a failed read and of a post that is not there', async ({ page }) => {
  await page.route('**/api/blog', (route) => route.fulfill({ status: 500 }), { times: 1 })
  await page.goto('/blog')
  await expect(page.getByRole('alert')).toContainText('Не вдалося завантажити статті')
  await page.getByRole('button', { name: 'Спробувати ще раз' }).click()
  await page.getByRole('link', { name: /Ранок продавця/ }).click()
  await expect(page.getByRole('article')).toContainText('12 листопада 2026')
  await page.goto('/blog/12')
  await expect(page.getByRole('heading')).toHaveText('Статтю не знайдено')
})

test('a comparison is found by its slug in any case', async ({ page }) => {
  await page.goto('/compare/KEYCRM')
  await expect(page.getByRole('columnheader')).toHaveText(['Функція', 'Kordyx'])
  await expect(page.locator('link[rel=canonical]')).toHaveAttribute('href', /\/compare\/keycrm$/)
  await page.goto('/compare/constructor')
  await expect(page.getByRole('heading')).toHaveText('Порівняння не знайдено')
})

for (const address of ['/compare/keycrm', '/changelog'])
  test(`«Створити акаунт» of ${address} opens the registration`, async ({ page }) => {
    await page.goto(address)
    await page
      .getByRole('main')
      .getByRole('link', { name: /^Створити акаунт/ })
      .first()
      .click()
    await expect(page.getByRole('heading', { level: 1 })).toHaveText('Реєстрація')
  })

test('an article leads to its twin, and its sign-up link brings the campaign along', async ({ page, context }) => {
  await page.goto('/blog/spilnyi-sklad-prom-rozetka/')
  await page.getByRole('link', { name: 'РУС', exact: true }).click()
  await page.getByRole('link', { name: 'Создайте аккаунт' }).click()
  await expect
    .poll(async () => (await context.cookies()).find(({ name }) => name === 'kx_attr')?.value)
    .toContain('ru-blog-spilnyi-sklad-prom-rozetka')
})

test('the gallery says so where the browser cannot draw in space', async ({ page }) => {
  await page.addInitScript(() => {
    HTMLCanvasElement.prototype.getContext = () => null
  })
  await page.goto('/experimental')
  await expect(page.getByText('WebGL не підтримується вашим браузером.')).toBeVisible()
  await expect(page.getByRole('link', { name: 'Спробувати →' })).toBeVisible()
})
