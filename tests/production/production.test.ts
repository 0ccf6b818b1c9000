import { answer } from '../questions'
import { expect, holdAnswers, loseAnswer, signIn, test } from '../service'
import { confirmWith, press } from './productionPage'

test.beforeEach(async ({ page }) => {
  page.on('dialog', (question) => question.accept())
  await signIn(page)
  await page.goto('/#production')
})

test('an order is dragged across the board and completed with scrap', async ({ page }) => {
  const dialog = page.getByRole('dialog')
  await press(page, 'Конвеєр')
  const card = { name: /^DRZ-LN ×12/ }
  await page.getByRole('button', card).dragTo(page.getByRole('region', { name: 'Готово' }))
  // Nothing is booked by the stage alone.
  await dialog.getByLabel('Брак, шт').fill('13')
  await confirmWith(page, 'Завершити виробництво')
  await expect(dialog.getByRole('alert')).toContainText('Брак не може бути більшим')
  await dialog.getByLabel('Брак, шт').fill('2')
  await confirmWith(page, 'Завершити виробництво')
  await answer(page, 'Завершити')
  await expect(dialog).toContainText('Готове зараховано на склад: +10 шт DRZ-LN · брак 2 шт')
})

test('work counts for whoever was chosen last, also where that is stored late', async ({ page }) => {
  const { headers } = await signIn(page)
  const dialog = page.getByRole('dialog')
  await press(page, 'Конвеєр')
  await page.getByRole('button', { name: /^DRZ-LN ×12/ }).click()
  const worker = dialog.getByLabel('Виконавець')
  const release = await holdAnswers(page, '**/stage')
  for (const index of [1, 2]) await worker.selectOption({ index })
  const chosen = await worker.locator('option:checked').innerText()
  await confirmWith(page, 'Завершити виробництво')
  await answer(page, 'Завершити')
  release()
  await expect(dialog).toContainText('Готове зараховано')
  const [done] = (await (await page.request.get('/api/production/orders?status=done', { headers })).json()).items
  expect(done).toMatchObject({ finished_sku: 'DRZ-LN', assignee_name: chosen })
})

test('a receipt whose answer is lost says so and shows what was booked', async ({ page }) => {
  const dialog = page.getByRole('dialog')
  await press(page, 'Сировина')
  await press(page, 'Закупівлі')
  await press(page, 'Закупка')
  await dialog.getByRole('combobox', { name: 'Сировина' }).selectOption({ index: 1 })
  await dialog.getByPlaceholder('к-сть').fill('1 500')
  await page.keyboard.press('Enter')
  await expect(dialog.getByPlaceholder('ціна')).toBeFocused()
  await confirmWith(page, 'Створити')
  await loseAnswer(page, '**/receive')
  await dialog.getByLabel(/^Прийняти: /).fill('40')
  await confirmWith(page, 'Прийняти вказане')
  await expect(dialog.getByRole('alert')).toContainText('Дані оновлено')
  await expect(dialog).toContainText(/Замовлено 1\s500 мл · прийнято 40/)

  await dialog.getByLabel(/^Прийняти: /).fill('1000')
  const [question] = await Promise.all([page.waitForEvent('dialog'), confirmWith(page, 'Прийняти все')])
  expect(question.message()).toContain('Вказані кількості не врахуються')
})

test('a purchase that was paid by a lost answer is not paid once more as a general payment', async ({ page }) => {
  const dialog = page.getByRole('dialog')
  await press(page, 'Сировина')
  await press(page, 'Постачальники')
  await press(page, /Поліський льон/)
  const purchase = dialog.getByLabel(/^За закупку/)
  await purchase.selectOption({ index: 1 })
  const debt = /борг (\S+(?:\s\d{3})*(?:,\d+)?)/.exec(await purchase.locator('option:checked').innerText())?.[1] ?? ''
  await dialog.getByLabel('Сума, ₴').fill(debt)
  await loseAnswer(page, '**/payments')
  await confirmWith(page, 'Оплатити')
  await expect(dialog.getByRole('alert')).toContainText('Дані оновлено')
  await confirmWith(page, 'Оплатити')
  await expect(dialog.getByRole('alert')).toContainText('боргу вже немає')
})

test('a new telephone leaves a supplier his note, which the list does not tell', async ({ page }) => {
  const dialog = page.getByRole('dialog')
  await page.route('**/production/suppliers', async (route) => {
    const list = await (await route.fetch()).json()
    await route.fulfill({ json: { ...list, items: list.items.map((one: object) => ({ ...one, note: undefined })) } })
  })
  await press(page, 'Сировина')
  await press(page, 'Постачальники')
  await press(page, /Поліський льон/)
  await confirmWith(page, 'Редагувати')
  const note = await dialog.getByLabel('Нотатка').inputValue()
  expect(note).not.toBe('')
  await dialog.getByLabel('Телефон').fill('0671234567')
  await confirmWith(page, 'Зберегти')
  await expect(dialog).toContainText('0671234567')
  await expect(dialog).toContainText(note)
})

test('an invoice takes goods from the stock, and the next one gets the next number', async ({ page }) => {
  const dialog = page.getByRole('dialog')
  await press(page, 'Документи')
  await press(page, 'Рахунок')
  await expect(dialog.getByLabel('Номер')).toHaveValue('2')
  await dialog.getByPlaceholder('Назва товару').fill('доріжка лляна')
  await dialog.getByRole('button', { name: /DRZ-LN/ }).click()
  await dialog.getByLabel('ПДВ, %').fill('20')
  await confirmWith(page, 'Створити')
  await expect(dialog).toContainText('Чотириста шістдесят вісім гривень')
  await page.keyboard.press('Escape')
  await expect(dialog).toHaveCount(0)
  await press(page, 'Рахунок')
  await expect(dialog.getByLabel('Номер')).toHaveValue('3')
  // Each year may have numbers of its own.
  await dialog.getByLabel('Дата').fill('2025-12-31')
  await expect(dialog.getByLabel('Номер')).toHaveValue('')
  await dialog.getByLabel('Кількість').click()
  await page.keyboard.type('3')
  await expect(dialog.getByLabel('Кількість')).toHaveValue('3')
  await dialog.getByLabel('Одиниця').click()
  await page.keyboard.type('год')
  await expect(dialog.getByLabel('Одиниця')).toHaveValue('год')
  await dialog.getByPlaceholder('Назва товару').fill('Пошиття')
  await page.keyboard.press('Enter')
  await expect(dialog.getByLabel('Кількість')).toBeFocused()
})
