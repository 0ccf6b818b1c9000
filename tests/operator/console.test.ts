import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../service'

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click()
const rowOf = (page: Page, email: string) => page.getByRole('row').filter({ hasText: email })

test.beforeEach(async ({ page }) => {
  page.on('dialog', (dialog) => dialog.accept())
  await signIn(page, 'operator')
  await page.goto('/')
  await press(page, /^Адмін$/)
})

test('an account is noted, blocked and deleted, and the log tells it', async ({ page }) => {
  const row = rowOf(page, 'new@demo.test')
  for (const text of ['Передзвонити', '']) {
    const saved = page.waitForResponse('**/note')
    await row.getByRole('textbox').fill(text)
    await page.keyboard.press('Enter')
    expect((await saved).request().postDataJSON()).toEqual({ admin_note: text })
  }
  await row.getByTitle('Ще дії').click()
  await page.getByRole('menuitem', { name: 'Заблокувати' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Заблокувати' }).click()
  await expect(row).toContainText('заблоковано')
  await row.getByTitle('Ще дії').click()
  await page.getByRole('menuitem', { name: 'Видалити' }).click()
  await expect(row).toBeHidden()
  await press(page, /^Audit log/)
  await expect(page.getByText('видалив акаунт')).toBeVisible()
})

test("a member's chat is the member's own, and so is the account that it leads into; the way back is kept", async ({
  page,
}) => {
  await rowOf(page, 'owner@demo.test').getByTitle('Показати команду').click()
  await page.getByTitle('Чат з manager@demo.test').click()
  await expect(page.getByRole('heading', { name: 'Підтримка' })).toBeVisible()
  await page.getByTitle('Зайти як manager@demo.test').click()
  await expect(page.locator('.acting-dot, .acting-pill')).toBeVisible()
  expect(await page.evaluate(() => localStorage.getItem('kordyx_impersonation_email'))).toBe('manager@demo.test')
  await page.locator('.acting-dot').click()
  await page.locator('.acting-pill').getByRole('button', { name: 'Вийти' }).click()
  await expect(page.getByRole('button', { name: /^Адмін$/ })).toBeVisible()
})

test('a reply is made of a template, sent and corrected', async ({ page }) => {
  await page.getByTitle('Чат з taras.hrytsenko@demo.test').click()
  await expect(page.getByLabel('Чернетка ШІ')).toBeVisible()
  await press(page, 'Шаблони відповідей')
  await press(page, /^Уже перевіряємо/)
  await press(page, /^Надіслати$/)
  await expect(page.getByRole('log')).toContainText('Тарас, добрий день! Уже перевіряємо')
  await expect(page.getByLabel('Чернетка ШІ')).toBeHidden()
  await press(page, 'редагувати')
  await page.getByRole('textbox', { name: 'Виправити текст' }).fill('Ключ оновлено')
  await press(page, 'Зберегти')
  await expect(page.getByLabel('Звернення')).toContainText('Ви: Ключ оновлено')
})

test('a chosen chat is typed into at once, and a guest gets an account', async ({ page }) => {
  await page.locator('.adm-screen').getByRole('button', { name: 'Підтримка' }).click()
  // Left in the middle of a word for another client, and written on.
  for (const [client, words] of [
    ['Вікторія', 'Допо'],
    ['Сергій', ''],
    ['Вікторія', 'можемо'],
  ] as const) {
    await page.getByLabel('Звернення').getByRole('button', { name: client }).click()
    await expect(page.getByRole('heading', { name: client })).toBeVisible()
    await expect(page.getByRole('textbox', { name: 'Повідомлення клієнту' })).toBeFocused()
    await page.keyboard.type(words)
  }
  await page.keyboard.press('Enter')
  await expect(page.getByRole('log')).toContainText('Допоможемо')
  await press(page, 'Чий це чат?')
  await page.keyboard.type('owner@demo.test')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('button', { name: 'Змінити акаунт' })).toBeVisible()
})

test('the operator speaks as the mascot', async ({ page }) => {
  await page.locator('.adm-screen').getByRole('button', { name: 'Блимаш', exact: true }).click()
  await press(page, /^Тарас/)
  await expect(page.getByRole('log')).toHaveText(/Покличте людину/)
  await page.getByRole('textbox', { name: 'Від імені Блимаша' }).fill('Є новини')
  await page.keyboard.press('Control+Enter')
  await expect(page.getByRole('log')).toContainText('ви від імені Блимаша · спливаюче')
})

test('a note that could not be saved is told of, and waits for its row', async ({ page }) => {
  const note = rowOf(page, 'new@demo.test').getByRole('textbox')
  await page.route('**/note', (route) => route.fulfill({ status: 500, json: {} }))
  await note.fill('Передзвонити')
  await page.locator('.adm-screen').getByRole('button', { name: 'Блимаш', exact: true }).click()
  await expect(page.getByText('Замітку не збережено')).toBeVisible()
  await page.locator('.adm-screen').getByRole('button', { name: 'Адмінка' }).click()
  await expect(note).toHaveValue('Передзвонити')
  await page.unroute('**/note')
  await note.focus()
  await page.keyboard.press('Enter')
  await expect(page.getByText('Не збережено — натисніть Enter')).toBeHidden()
  const search = page.getByPlaceholder('Пошук: email, імʼя, телефон, #id')
  await search.fill('marta')
  await expect(note).toBeHidden()
  await search.fill('')
  await expect(note).toHaveValue('Передзвонити')
})

for (const isPolled of [true, false])
  test(`a colleague's note is seen before it is overwritten, ${isPolled ? 'by the next poll' : 'as one is saved'}`, async ({
    page,
    clock,
  }) => {
    await page.clock.install()
    await page.reload()
    await press(page, /^Адмін$/)
    const note = rowOf(page, 'new@demo.test').getByRole('textbox')
    await note.fill('Дзвонив, зайнято')
    await page.evaluate(async () => {
      const headers = {
        authorization: `Bearer ${localStorage.getItem('kordyx_token')}`,
        'content-type': 'application/json',
      }
      const { users } = await (await fetch('/api/admin/users', { headers })).json()
      const { id } = users.find(({ email }: { email: string }) => email === 'new@demo.test')
      const body = JSON.stringify({ admin_note: 'Просить рахунок' })
      await fetch(`/api/admin/users/${id}/note`, { method: 'PATCH', headers, body })
    })
    if (isPolled) await clock.pass(page, 21_000)
    else await note.press('Enter')
    await expect(page.getByRole('alert')).toContainText('Просить рахунок')
    const saved = page.waitForResponse('**/note')
    await press(page, 'Лишити обидва')
    expect((await saved).request().postDataJSON()).toEqual({ admin_note: 'Просить рахунок\nДзвонив, зайнято' })
  })
