import { expect, test } from './gallery'

test.beforeEach(async ({ page }) => {
  await page.goto('/kit.html?only=forms')
  await page.getByRole('button', { name: 'Прихід товару' }).click()
})

test('a form stays while it saves and after a refusal, and closes when it is saved', async ({ page }) => {
  const dialog = page.getByRole('dialog', { name: 'Прихід товару' })
  await page.clock.install()
  await dialog.getByLabel('Кількість').fill('1 2х345')
  await page.clock.pauseAt(Date.now() + 5_000)
  await page.keyboard.press('Enter')
  await expect(dialog.getByRole('button', { name: 'Зберігаю…' })).toBeDisabled()
  await page.keyboard.press('Escape')
  await page.clock.resume()
  await expect(dialog.getByRole('alert')).toHaveText('Вкажіть назву товару.')
  await expect(dialog.getByLabel('Кількість')).toHaveValue('1234')

  await dialog.getByLabel('Назва').fill('Чашка')
  await page.keyboard.press('Enter')
  await expect(dialog).toBeHidden()
})

test('what is typed is not lost by Escape, nor a tag by leaving its field', async ({ page }) => {
  const dialog = page.getByRole('dialog', { name: 'Прихід товару' })
  await dialog.getByLabel('Новий тег').fill('зима')
  await dialog.getByLabel('Назва').fill('Чашка')
  await expect(dialog.getByRole('button', { name: 'Видалити тег' })).toHaveCount(2)
  // Backspace, held down to clear a word, stops there.
  await dialog.getByLabel('Новий тег').fill('о')
  for (const key of ['Backspace', 'Backspace', 'Backspace']) await page.keyboard.down(key)
  await page.keyboard.up('Backspace')
  await expect(dialog.getByRole('button', { name: 'Видалити тег' })).toHaveCount(2)

  page.once('dialog', (question) => question.dismiss())
  await page.keyboard.press('Escape')
  await expect(dialog.getByLabel('Назва')).toHaveValue('Чашка')
  page.once('dialog', (question) => question.accept())
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
})

test('a press that comes before the closed form was taken off the page opens a new one', async ({ page }) => {
  const dialog = page.getByRole('dialog', { name: 'Прихід товару' })
  await dialog.getByLabel('Назва').fill('Чашка')
  const cancel = await dialog.getByRole('button', { name: 'Скасувати' }).elementHandle()
  const opener = page.getByRole('button', { name: 'Прихід товару', exact: true })
  // As on a slow device: React gets to draw nothing in between.
  await opener.evaluate((button, cancel) => {
    cancel?.dispatchEvent(new MouseEvent('click', { bubbles: true }))
    button.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
    button.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  }, cancel)
  await expect(dialog.getByLabel('Назва')).toHaveValue('')
})
