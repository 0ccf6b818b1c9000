import { expect, loseAnswer, signIn, test } from '../service'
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
  await page.getByRole('region', { name: 'Готово' }).getByRole('button', card).click()
  await dialog.getByLabel('Брак, шт').fill('12')
  await confirmWith(page, 'Завершити виробництво')
  await expect(dialog.getByRole('alert')).toContainText('Брак має бути меншим')
  await dialog.getByLabel('Брак, шт').fill('2')
  await confirmWith(page, 'Завершити виробництво')
  await expect(dialog).toContainText('Готове зараховано на склад: +10 шт DRZ-LN · брак 2 шт')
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
  await dialog.getByLabel('Кількість').click()
  await page.keyboard.type('3')
  await expect(dialog.getByLabel('Кількість')).toHaveValue('3')
})
