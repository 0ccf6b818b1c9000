import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../service'

const EMAIL = 'zoriana@shop.test'
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click()
const openTab = (page: Page, name: string | RegExp) =>
  page.locator('.adm-screen > header').getByRole('button', { name }).click()

/** Signs up, asks the mascot in vain, books a call and sends support a photo. */
async function arrive(seller: Page) {
  const account = { email: EMAIL, password: 'long-enough', name: 'Зоряна Білик', phone: '+380671110099' }
  await seller.request.post('/api/auth/signup', { data: account })
  const outbox = await (await seller.request.get('/outbox')).text()
  await seller.goto(/class="go" href="([^"]+)"/.exec(outbox)?.[1] ?? 'no letter')
  const token = await (await seller.waitForFunction(() => localStorage.getItem('kordyx_token'))).jsonValue()
  const tell = async (path: string, data: object) =>
    expect(await seller.request.post(path, { headers: { authorization: `Bearer ${token}` }, data })).toBeOK()
  await tell('/api/onboarding/ask', { question: 'Жирафи літають?' })
  await tell('/api/onboarding/callback', { phone: account.phone, when: 'now', topic: 'connect' })
  await press(seller, 'Відкрити підтримку')
  const chat = seller.getByRole('dialog', { name: 'Підтримка' })
  await chat.locator('[type=file]').setInputFiles('public/blymash/wow.webp')
  await expect(chat.getByRole('img', { name: 'wow.webp' })).toBeVisible()
  return chat
}

test('a new seller is found, answered, blocked and deleted, and sees each', async ({
  page: seller,
  browser,
  baseURL,
}) => {
  test.slow()
  const chat = await arrive(seller)
  const desk = await browser.newPage({ baseURL, viewport: { width: 390, height: 844 } })
  desk.on('dialog', (dialog) => dialog.accept())
  await signIn(desk, 'operator')
  await desk.addInitScript(() => localStorage.setItem('kx_page', 'admin'))
  await desk.goto('/')
  await press(desk, /^Зробіть за мене/)
  await expect(desk.locator('.adm-lead', { hasText: EMAIL })).toContainText('Підключити магазин')

  const row = desk.locator('.adm-user', { hasText: EMAIL })
  await row.getByTitle('Чат').click()
  await expect(desk.getByRole('img', { name: 'wow.webp' })).toBeVisible()
  await press(desk, 'Шаблони відповідей')
  await press(desk, /^Уже перевіряємо/)
  await press(desk, /^Надіслати$/)
  await expect(chat).toContainText('Зоряна, добрий день!', { timeout: 20_000 })
  await press(desk, 'редагувати')
  await desk.getByRole('textbox', { name: 'Виправити текст' }).fill('Уже виправили')
  await press(desk, 'Зберегти')
  await expect(chat).toContainText('Уже виправили', { timeout: 20_000 })
  await desk.goBack()

  await openTab(desk, 'Блимаш')
  await press(desk, /Жирафи літають/)
  await desk.getByRole('textbox', { name: 'Від імені Блимаша' }).fill('Ні, не літають')
  await desk.getByRole('button', { name: 'Надіслати', exact: true }).click()
  await expect(desk.getByRole('log')).toContainText('ви від імені Блимаша')
  await seller.keyboard.press('Escape')
  await expect(async () => {
    await seller.evaluate(() => window.dispatchEvent(new Event('focus')))
    await expect(seller.getByText('Ні, не літають')).toBeVisible({ timeout: 1_000 })
  }).toPass({ timeout: 30_000 })
  await desk.getByTitle('Усі розмови').click()

  await openTab(desk, 'Адмінка')
  async function choose(name: string) {
    await row.getByTitle('Ще дії').click()
    await desk.getByRole('menuitem', { name }).click()
  }
  for (const verb of ['Заблокувати', 'Розблокувати']) {
    await choose(verb)
    await desk.getByRole('dialog').getByRole('button', { name: verb }).click()
    await expect(desk.getByRole('dialog')).toBeHidden()
    await seller.reload()
    const shown = verb === 'Заблокувати' ? 'Написати в підтримку' : 'Відкрити підтримку'
    await expect(seller.getByRole('button', { name: shown })).toBeVisible()
  }
  await choose('Видалити')
  await expect(row).toBeHidden()
  await press(desk, /^Audit log/)
  await expect(desk.getByRole('listitem').filter({ hasText: `→ ${EMAIL}` })).toContainText([
    'видалив',
    'розблокував',
    'заблокував',
    'від імені Блимаша',
    'виправив',
    'відповів',
  ])
  await desk.close()
})
