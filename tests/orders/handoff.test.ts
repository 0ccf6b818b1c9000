/*
 * Checks the orders screen when things reach it in an awkward order: a search typed before the
 * screen is there, a filter asked for earlier, a list answered with null. Slowness is made on
 * purpose, by a throttled processor or a script held back, so that states which pass quickly can
 * be met.
 */
import { expect, holdAnswers, signIn, test } from '../service'

test('a search goes to the screen that comes, however slowly, and not to the one that leaves', async ({ page }) => {
  await signIn(page)
  await page.goto('/#orders/prom')
  await expect(page.locator('tbody').getByRole('row').first()).toBeVisible()
  const search = page.getByRole('searchbox', { name: 'Пошук замовлень' })
  await page.keyboard.press('Control+k')
  await page.keyboard.type('Ab-777')
  const processor = await page.context().newCDPSession(page)
  // Throttling begins after the typing, so what becomes slow is the change of screens. It goes
  // through a Chromium protocol, and the rate of 8 means eight times slower.
  await processor.send('Emulation.setCPUThrottlingRate', { rate: 8 })
  await page.keyboard.press('Enter')
  // On a busy machine so slow a processor needs more than the usual wait.
  await expect(page.getByText(/^Усі майданчики ·/)).toBeVisible({ timeout: 40_000 })
  await expect(search).toHaveValue('Ab-777')
  await processor.send('Emulation.setCPUThrottlingRate', { rate: 1 })

  await page.evaluate(() => location.assign('#orders/rozetka'))
  await expect(page.getByText(/^Усі майданчики ·/)).toBeHidden()
  await expect(search).toHaveValue('')
})

test('a search outlives the filter that was asked for before it', async ({ page }) => {
  await signIn(page)
  // Enter comes before what the palette lists.
  const release = await holdAnswers(page, '**/assets/rows-*.js')
  await page.goto('/#stock')
  await expect(page.getByRole('heading', { name: 'Склад', exact: true })).toBeVisible()
  await page.evaluate(() => {
    window.__kxOrdersFilter = { status: 'waiting', at: Date.now() }
  })
  await page.keyboard.press('Control+k')
  await page.keyboard.type('Ab-777')
  await page.keyboard.press('Enter')
  release()
  await expect(page.getByRole('searchbox', { name: 'Пошук замовлень' })).toHaveValue('Ab-777')
  await expect(page.getByText(/^Усі майданчики ·/)).toBeVisible()
  // Looked at again once the list is there, because a filter that is applied late could still
  // empty the field.
  await expect(page.getByRole('searchbox', { name: 'Пошук замовлень' })).toHaveValue('Ab-777')
})

test('a list that comes as null is a failed read, which can be tried again', async ({ page }) => {
  await signIn(page)
  // The answer is a success with valid JSON, so neither the status nor the parsing gives the
  // failure away.
  await page.route('**/api/orders/list?*', (route) => route.fulfill({ contentType: 'application/json', body: 'null' }))
  await page.goto('/#orders/all')
  const retry = page.getByRole('button', { name: /Спробувати ще/ }).first()
  await expect(retry).toBeVisible()
  await page.unrouteAll()
  await retry.click()
  await expect(page.locator('tbody').getByRole('row').first()).toBeVisible()
})
