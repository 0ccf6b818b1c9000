/*
 * Walks through the kit's table of goods: sorting, ticks, paging, opening a row and searching.
 */
import { expect, test } from './gallery'

test('a table sorts across its pages, keeps ticks on other pages, and opens a row but not by its tick', async ({
  page,
}) => {
  await page.goto('/kit.html?only=lists')
  const table = page.getByRole('table', { name: 'Товари' })
  const names = table.locator('tbody td:nth-child(2)')

  await table.getByRole('button', { name: 'Залишок' }).click()
  await expect(names).toHaveText([/Ґірлянда/, /Кабель/, /Чашка/, /Лампа/])
  await table.getByLabel('Обрати всі на сторінці').check()
  await page.getByRole('button', { name: 'Далі' }).click()
  // The order runs on from the first page, so all six rows were sorted, not the four in view.
  await expect(names).toHaveText([/Худі/, /Іграшка/])
  await table.getByLabel('Обрати HD-BLK').check()
  // Four ticks from the first page and one from here; the dash shows that ticking opened no row.
  await expect(page.getByText('Обрано: 5 · відкрито: —')).toBeVisible()
  await names.last().click()
  await expect(page.getByText('відкрито: TOY-22')).toBeVisible()

  // The lamp stood on the first page, yet it is found from the second.
  await page.getByLabel('Пошук товару').fill('лампа')
  await expect(names).toHaveText([/Лампа/])
})
