/*
 * Feeds the storefront and the catalogue 3,000 goods and checks that they draw a part of them yet
 * can search them all. `growTo` must be set before the page is opened, because it changes the
 * answer on its way from the service.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../service'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })

/** Answers with copies of the first record, as after the import of a whole shop. */
const growTo = (page: Page, count: number, address: string) =>
  page.route(address, async (route) => {
    const response = await route.fetch()
    const answer = await response.json()
    // The dot ends the number, so a search for one can't match a longer one: "товар 29." misses
    // "Товар 2999.", which "товар 29" would find.
    const copy = (_: unknown, n: number) => ({ ...answer.items[0], id: n + 1, name_uk: `Товар ${n + 1}.` })
    await route.fulfill({ response, json: { ...answer, items: Array.from({ length: count }, copy) } })
  })

test('a shop of thousands shows its goods as they are reached, and its form once something is chosen', async ({
  page,
}) => {
  await growTo(page, 3000, '**/api/storefront/*')
  await page.goto('/s/dim-kovalchuk')
  const goods = page.getByRole('article')
  await expect(goods.first()).toBeVisible()
  expect(await goods.count()).toBeLessThan(200)
  await goods.nth(59).scrollIntoViewIfNeeded()
  // The 120th may not be drawn until the list has been scrolled; the call waits for it to appear.
  await goods.nth(119).scrollIntoViewIfNeeded()

  await page.getByRole('searchbox').fill('товар 2999.')
  await expect(goods).toHaveCount(1)
  await button(page, 'Додати в кошик').click()
  await expect(button(page, /^Замовити/)).toBeVisible()
  await page.getByRole('searchbox').fill('')
  // Clearing the search starts again from the first 60, however many were drawn before.
  await expect(goods).toHaveCount(60)
  await button(page, /До оформлення/).click()
  await expect(button(page, /^Замовити/)).toBeInViewport()
  // The jump to the form must not draw more goods on its way, which would push the form out of
  // view.
  await expect(goods).toHaveCount(60)
  await button(page, /^Показати ще/).click()
  await expect(goods).toHaveCount(120)
})

test('a catalogue of thousands finds a product that it has not drawn yet', async ({ page }) => {
  await signIn(page)
  await growTo(page, 3000, '**/api/manual/products*')
  await page.goto('/#catalog')
  const goods = page.getByRole('list', { name: 'Товари' }).getByRole('listitem')
  await expect(goods.first()).toBeVisible()
  expect(await goods.count()).toBeLessThan(200)
  const search = page.getByPlaceholder('Назва або артикул')
  await search.fill('нема такого')
  // Waiting for the empty list matters: the click below needs exactly one button, and rows left
  // from the first list would break it.
  await expect(page.getByText('Нічого не знайдено')).toBeVisible()
  await search.fill('товар 2999.')
  await goods.getByRole('button').click()
  await expect(page.getByLabel('Назва (укр)')).toHaveValue('Товар 2999.')
})
