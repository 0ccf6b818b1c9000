/*
 * Follows the name on a label through the dialog, the printed popup, a reload and back to the
 * product's own name. `open` asks for the dialog by a window event, and `print` returns the
 * printed name once popup and dialog are gone, so that the two can be called in turn.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../service'

const open = (page: Page) =>
  page.evaluate(() =>
    window.dispatchEvent(
      new CustomEvent('kordyx:print-barcode', { detail: { sku: 'SHOE/42 & 1', name: 'Кросівки білі, розмір 42' } }),
    ),
  )
async function print(page: Page) {
  const opened = page.waitForEvent('popup')
  await page.getByRole('button', { name: 'Друкувати' }).click()
  const label = await opened
  await expect(label.locator('.nm')).toHaveCount(1)
  const name = await label.locator('.nm').textContent()
  await label.close()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  return name
}

test('an article keeps its name for labels until the product name is back', async ({ page }) => {
  await signIn(page)
  await page.goto('/')
  // An event sent before the app listens would be lost, so its navigation is awaited first.
  await page.getByRole('navigation').first().waitFor()
  const field = page.getByLabel('Назва для друку')
  const writes: string[] = []
  page.on('request', (request) => {
    if (request.method() === 'PUT') writes.push(request.postDataJSON().print_name)
  })

  await open(page)
  await expect(field).toHaveValue('Кросівки білі, розмір 42')
  // The spaces around the name are trimmed, both on the label and in what is saved.
  await field.fill(' Кросівки 42 ')
  await page.getByRole('button', { name: 'Аркуш A4' }).click()
  await page.getByRole('button', { name: '58×40' }).click()
  expect(await print(page)).toBe('Кросівки 42')

  await page.reload()
  await page.getByRole('navigation').first().waitFor()
  await open(page)
  await expect(field).toHaveValue('Кросівки 42')
  await expect(page.getByRole('button', { name: 'Аркуш A4' })).toHaveAttribute('aria-current')
  await expect(page.getByRole('button', { name: '58×40' })).toHaveAttribute('aria-current')
  expect(await print(page)).toBe('Кросівки 42')

  await open(page)
  await expect(field).toHaveValue('Кросівки 42')
  // An empty field means the product's own name; it is saved as an empty string.
  await field.fill('')
  expect(await print(page)).toBe('Кросівки білі, розмір 42')
  await open(page)
  await expect(field).toHaveValue('Кросівки білі, розмір 42')
  // Four prints but two writes: an unchanged name isn't sent again.
  expect(writes).toEqual(['Кросівки 42', ''])
})
