import { expect, signIn, test } from '../service'

test('an owner chooses how to keep stock before anything else, and only once', async ({ page }) => {
  await signIn(page, 'mode')
  await page.goto('/#tasks')
  const dialog = page.getByRole('dialog', { name: 'Як вести залишки?' })
  await expect(dialog).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(dialog.getByRole('button', { name: 'Скасувати' })).toBeHidden()

  const save = dialog.getByRole('button', { name: 'Зберегти вибір' })
  await expect(save).toBeEnabled()
  await dialog.getByRole('radio', { name: /Спільний склад/ }).check()
  await expect(save).toBeDisabled()
  await dialog.getByRole('button', { name: /реальна/ }).click()
  await expect(save).toBeDisabled()
  await dialog.getByRole('button', { name: /Один артикул/ }).click()

  await page.route(
    '**/sync-confirm',
    (route) => route.fulfill({ status: 400, json: { detail: 'Спершу підключіть магазин' } }),
    {
      times: 1,
    },
  )
  await save.click()
  await expect(dialog.getByRole('alert')).toHaveText('Спершу підключіть магазин')
  await save.click()
  await expect(dialog).toBeHidden()
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Задачі' })).toBeVisible()
  await expect(dialog).toBeHidden()
})
