import { settled } from '../../scripts/settled.mjs'
import { expect, loseAnswer, test } from '../service'
import { isTabHeld } from '../typedText'
import { button, openSection } from './settingsPage'

test('each wish for a section counts, and so does a press that comes after it', async ({ page }) => {
  await openSection(page, 'Безпека')
  const title = page.getByRole('heading', { level: 2 }).first()
  const menu = page.getByRole('navigation').first()
  await menu.getByRole('button', { name: 'Налаштування', exact: true }).click()
  await expect(title).toHaveText('Профіль')
  await page.evaluate(() => {
    window.dispatchEvent(new CustomEvent('kordyx:open-settings', { detail: { section: 'kb' } }))
    for (const one of document.querySelectorAll('button')) if (one.textContent === 'Інтерфейс') one.click()
  })
  await expect(page.getByText('Канали продажу')).toBeVisible()
  await expect(title).toHaveText('Інтерфейс')
})

test('a channel that is switched off while it is shown gives way to the next one', async ({ page }) => {
  await openSection(page, 'Інтерфейс')
  await page.locator('.interface-channels').getByRole('button', { name: 'Prom', exact: true }).click()
  await page.getByRole('navigation').first().getByText('Замовлення', { exact: true }).click()
  await expect(page).toHaveURL(/#orders\/rozetka$/)
  await page.goBack()
  await expect(page.getByRole('heading', { level: 2 }).first()).toBeVisible()
})

test('a refused name never looks saved; an accepted one does', async ({ page }) => {
  await openSection(page, 'Профіль')
  await page.getByLabel('Прізвище').fill('Коваль Нова')
  await page.route('**/update-profile', (route) => route.fulfill({ status: 400, json: { detail: 'Не можна' } }), {
    times: 1,
  })
  await button(page, 'Зберегти').click()
  await expect(page.getByRole('alert')).toHaveText('Не можна')
  await button(page, 'Зберегти').click()
  await expect(button(page, 'Збережено')).toBeVisible()
  await expect(page.getByLabel('Прізвище')).toHaveValue('Коваль Нова')
})

test('the second factor is switched on with the code from the outbox', async ({ page }) => {
  await openSection(page, 'Безпека')
  await button(page, 'Налаштувати').click()
  await page.getByLabel('6-значний код').fill('000000')
  await button(page, 'Підтвердити й увімкнути').click()
  await expect(page.getByRole('alert')).toHaveText('Невірний код')
  const outbox = await (await page.request.get('/outbox')).text()
  await page.keyboard.type(/owner@demo.test<\/p><code>(\d+) (\d+)/.exec(outbox)?.slice(1).join('') ?? '')
  await button(page, 'Підтвердити й увімкнути').click()
  await expect(page.getByText('2FA увімкнено')).toBeVisible()
  await expect(page.getByText(/^([0-9a-f]{8} ?){8}$/), 'what opens the account without the phone').toBeVisible()
  await button(page, 'Вимкнути').click()
  await page.getByLabel('Пароль', { exact: true }).fill('wrong')
  await page.getByLabel('Код 2FA').fill('000000')
  await button(page, 'Вимкнути').click()
  await expect(page.getByRole('alert')).toBeVisible()
  // The right password would be typed there for all to see.
  await expect(page.getByLabel('Код 2FA')).not.toBeFocused()
  // The next code takes the place of an expired one, else it would stand behind it.
  await page.getByLabel('Код 2FA').fill('000001')
  await page.keyboard.press('Enter')
  await expect.poll(() => page.evaluate(() => String(getSelection()))).toBe('000001')
})

test('a cashier is added for one ФОП, gets a further right and is deleted', async ({ page }) => {
  await openSection(page, 'Команда')
  await button(page, 'Додати адміністратора').click()
  await page.getByLabel('Логін (email)').fill('kasa@shop.test')
  await button(page, 'Скасувати').click()
  expect(await isTabHeld(page)).toBe(false)
  await button(page, 'Додати адміністратора').click()
  await expect(page.getByLabel('Логін (email)')).toHaveValue('kasa@shop.test')
  await button(page, 'Створити').click()
  await expect(page.getByRole('alert')).toHaveText('Email і пароль (≥6 символів)')
  await page.getByLabel('Пароль (≥6 символів)').fill('secret')
  await page.keyboard.press('Enter')
  await page.getByRole('group', { name: 'Які ФОПи бачить' }).getByRole('button').nth(1).click()
  await button(page, 'Касир').click()
  await button(page, 'Створити').click()
  const card = page.getByRole('article', { name: 'kasa@shop.test' })
  await expect(card).toContainText('Касир · може: 1 з 10')
  await expect(card).not.toContainText('усі ФОПи')

  await button(card, 'Редагувати').click()
  await card.getByText('Змінювати ціни й знижки').click()
  await button(card, 'Редагувати').click()
  await expect(card).toContainText('Зміни ще не збережено')
  await button(card, 'Редагувати').click()
  await button(card, 'Зберегти').click()
  await expect(card).toContainText('kasa@shop.test · може: 2 з 10')
  page.once('dialog', (dialog) => dialog.accept())
  await button(card, 'Видалити').click()
  await expect(card).toBeHidden()
  await button(page, 'Журнал дій').click()
  await expect(page.getByText('Видалено адміністратора: kasa@shop.test')).toBeVisible()
})

test("the owner's choice of kopecks reaches the orders; a member cannot make it for all", async ({
  page,
  secondPage,
}) => {
  const other = await secondPage()
  await openSection(other, 'Інтерфейс', 'manager')
  await expect(button(other, 'Команда')).toBeHidden()
  await expect(button(other, 'З копійками')).toBeDisabled()
  await openSection(page, 'Інтерфейс')
  await button(page, 'З копійками').click()
  await expect(button(page, 'З копійками')).toHaveAttribute('aria-pressed', 'true')
  await page.goto('/#orders/all')
  await expect(page.getByRole('table').first()).toContainText(/\d,\d\d\sгрн/)
})

test('a Viber template is written with its placeholders and listed with its filters', async ({ page }) => {
  await openSection(page, 'Шаблони чатів')
  const editor = page.getByRole('form', { name: 'Новий шаблон' })
  await editor.getByText('Показувати на кнопці Viber').click()
  expect(await isTabHeld(page)).toBe(false)
  await editor.getByLabel('Назва шаблону').fill('Підсумок')
  await editor.getByLabel('Текст').fill('Разом !')
  await editor.getByLabel('Текст').press('ArrowLeft')
  for (const chip of ['Сума', 'Скасовано', 'Новий']) await button(editor, chip).click()
  await expect(editor.getByRole('figure')).toContainText(/Разом [\d\s,]+грн!/)
  await button(editor, 'Додати').click()
  await expect(page.getByRole('article', { name: 'Підсумок' })).toContainText('На кнопці Viber: Новий, Скасовано')
  await expect(editor.getByLabel('Текст')).toBeEmpty()

  await button(page.getByRole('article', { name: 'Підсумок' }), 'Редагувати').click()
  const edited = page.getByRole('form', { name: 'Підсумок' })
  await button(edited, 'ТТН').click()
  await expect(edited.getByLabel('Текст')).toHaveValue('Разом {total}!{ttn}')
})

test('a text of the service counts for the AI once the seller has saved it', async ({ page }) => {
  await openSection(page, 'AI: База знань')
  await page.getByRole('button', { name: 'Стандартний текст, перевірте' }).click()
  await button(page, 'Зберегти').click()
  await expect(page.getByText('Заповнено 5 з 10')).toBeVisible()
  await page.getByLabel('Питання покупця').fill('Прийшов брак')
  await button(page, 'Перевірити').click()
  await expect(page.getByText(/^Вітаю! Надішліть фото/)).toBeVisible()
})

test('a payout below the minimum is refused and keeps what was typed', async ({ page }) => {
  await openSection(page, 'Реферали')
  await page.getByLabel('Картка для виплат').fill('4444 3333 2222 1111')
  await page.getByLabel('Сума, ₴').fill('50')
  await button(page, 'Замовити виплату').click()
  await expect(page.getByRole('alert')).toContainText('Мінімальна виплата')
  await expect(page.getByLabel('Сума, ₴')).toHaveValue('50')
  await page.getByLabel('Сума, ₴').fill('500')
  await button(page, 'Замовити виплату').click()
  await expect(page.getByText('Запит на виплату створено')).toBeVisible()
})

test('a call is asked for on a phone', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await openSection(page, "Зворотний зв'язок")
  await button(page, 'Замовити дзвінок').click()
  await expect(page.getByText('Зателефонуємо найближчим часом на +380671234567.')).toBeVisible()
})

test('a call that may have been asked for, its answer being lost, is not called a failure', async ({ page }) => {
  await openSection(page, "Зворотний зв'язок")
  await loseAnswer(page, '**/callback-request')
  await button(page, 'Замовити дзвінок').click()
  await expect(page.getByRole('alert')).toContainText('Невідомо, чи дію виконано')
})

test('preferences that could not be read are not shown as switched off', async ({ page }) => {
  let isDown = true
  await page.route('**/api/me/ui-prefs', (route) => (isDown ? route.abort() : route.continue()))
  await openSection(page, 'Інтерфейс')
  await expect(button(page, 'Спробувати ще раз')).toBeVisible()
  await expect(page.getByText('Без копійок')).toHaveCount(0)
  isDown = false
  // At once: the formats of money read the same answer, and try again by themselves.
  await button(page, 'Спробувати ще раз').dispatchEvent('click')
  await expect(page.getByText('Без копійок')).toBeVisible()
})

const SWITCHES = [
  ['Інтерфейс', 'button', 'З копійками', '**/api/me/ui-prefs'],
  ['Сповіщення', 'switch', 'Денний звіт', '**/api/notify/prefs'],
  ['API для інтеграторів', 'checkbox', /^Віддавати замовлення/, '**/api/1c/settings'],
] as const
for (const [section, role, name, address] of SWITCHES)
  test(`${section}: a choice that was stored, its answer being lost, is shown and not called a failure`, async ({
    page,
  }) => {
    await openSection(page, section)
    const choice = page.getByRole(role, { name, exact: true })
    const shown = () => choice.evaluate((one: HTMLInputElement) => one.ariaPressed ?? one.ariaChecked ?? one.checked)
    const before = await shown()
    await loseAnswer(page, address, { times: 1 })
    const written = page.waitForEvent('requestfailed')
    await choice.click()
    await written
    await settled(page, 400)
    expect(await shown()).not.toBe(before)
    await expect(page.getByRole('alert')).toHaveCount(0)
  })
