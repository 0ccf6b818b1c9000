/*
 * Takes a newcomer through the screens from sign-up to the first profit: the letter's link, the
 * shop's token, the import of orders and the cost of one product. The API is asked only for what
 * the screen must be compared with, using the token that the browser got by signing up. The order
 * matters, as the cost can be entered only for a product that the import has brought in.
 */
import { button } from '../phone/workScreens'
import { expect, test } from '../service'
import { findRow } from '../stock/stockPage'
import { asking } from './requests'

test.use({ isAssistantCalm: false })

// These figures hold without what only our service gives.
test.use({ isHosted: true })

test('a visitor signs up, is led to a connected shop, enters a cost and sees a first profit', async ({
  page,
  clock,
}) => {
  test.slow()
  await page.emulateMedia({ reducedMotion: 'reduce' })
  // The mascot's remarks come by the clock: on a slow machine one would cover a button.
  await page.addInitScript(() => sessionStorage.setItem('gb_nudge_at', String(Number.MAX_SAFE_INTEGER)))
  await page.goto('/')
  await button(page, 'Почати з Блимашем').click()
  await page.getByPlaceholder("Ім'я та прізвище").fill('Степан Гриценко')
  await page.getByLabel('Телефон').fill('+380 50 765 12 34')
  await page.getByRole('radio', { name: 'На Prom або Rozetka' }).check()
  await button(page, 'Далі').click()
  await page.getByLabel('Email').fill('stepan@example.com')
  await page.getByPlaceholder('Пароль (мін. 8 символів)').fill('his-own-password')
  await Promise.all([page.waitForResponse('**/api/auth/signup'), button(page, 'Створити акаунт').click()])
  const letters = await (await page.request.get('/outbox')).text()
  // The address comes from the button in the confirmation letter. Without a letter the navigation
  // fails here and not at some later step.
  await page.goto(/class="go" href="([^"]+)"/.exec(letters)?.[1] ?? 'no letter')

  const assistant = page.getByRole('dialog', { name: 'Помічник Блимаш' })
  // Over the wizard it waits to be asked.
  await expect(page.getByLabel('Токен Prom')).toBeVisible()
  await button(page, 'Відкрити помічника').click()
  await button(assistant, 'Prom').click()
  await expect(assistant).toContainText('підключимо Prom')
  await page.getByLabel('Токен Prom').fill('5f8e2c9b7a1d4036be5c71f9a8d2e604')
  await button(page.getByRole('main'), 'Підключити Prom').click()
  await expect(page.getByRole('heading', { name: /Тягнемо замовлення|Ось ваші замовлення/ })).toBeVisible()
  // The import runs by the service's clock, so two minutes are passed there before the orders are
  // opened.
  await clock.passInService(120_000)
  await button(page, 'Відкрити замовлення').click()
  await button(assistant, 'Показати Огляд').click()
  // The next step waits for the next visit: first the seller sees what there is.
  await expect(assistant).toBeHidden()

  const headline = page.getByRole('region', { name: 'Головний показник' })
  await button(headline, 'Вкажіть собівартість, щоб бачити прибуток').click()
  // Nobody called signIn here; the session was made by the page itself, so its token is read from
  // local storage for the API calls.
  const token = await page.evaluate(() => localStorage.getItem('kordyx_token'))
  const ask = asking(page, { headers: { authorization: `Bearer ${token}` } })
  const { period_from, period_to } = await ask('GET /api/kpi')
  // Asks for products sold without a cost in the very period the overview shows. The first ten
  // characters of a timestamp are its date.
  const [sold] = (await ask(`GET /api/finance/no-cogs?from=${period_from.slice(0, 10)}&to=${period_to.slice(0, 10)}`))
    .items
  const row = await findRow(page, sold.sku)
  await button(row, 'Вказати собівартість').click()
  await row.getByLabel('Собівартість за штуку').fill('10')
  await page.keyboard.press('Enter')
  await expect(row).toContainText('собів. 10 грн')

  await page.goBack()
  const { cogs, profit } = await ask('GET /api/kpi')
  // Only this product has a cost now, so the whole cost of goods is its quantity times 10: three
  // pieces sold would give 30.
  expect(cogs).toBe(sold.qty * 10)
  await expect(headline).not.toContainText('Вкажіть собівартість')
  await expect(headline).toContainText(/прибуток/i)
  // The figure is polled until it settles. Everything but digits is dropped before comparing, so
  // "12 345 ₴" is read as 12345.
  await expect
    .poll(async () => Number((await headline.locator('.ov-figure').innerText()).replace(/\D/g, '')))
    .toBe(Math.round(profit))
})
