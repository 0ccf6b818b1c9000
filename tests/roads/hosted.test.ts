import { expect, signIn, test } from '../service'

// What went wrong with a server that gives no more than the hosted one: each was a field, a route or a meaning of our own.

test.use({ isHosted: true })

test('the average sale is reckoned from what the server counts', async ({ page }) => {
  const me = await signIn(page)
  const { revenue, count } = await (await page.request.get('/api/orders/summary?marketplace=all&days=30', me)).json()
  await page.goto('/#orders/all')
  const tile = page.getByText('Середній чек').locator('..')
  await expect(tile).toContainText(String(Math.round(revenue / count)).replace(/\B(?=(\d{3})+$)/g, '\u00a0'))
})

test('an owner with marketplaces is asked how to keep the stock, although the server shares it already', async ({
  page,
}) => {
  await signIn(page)
  await page.route('**/api/auth/me', async (route) => {
    const me = await (await route.fetch()).json()
    await route.fulfill({ json: { ...me, stock_sync_enabled: true, stock_mode_chosen: false } })
  })
  await page.goto('/#stock')
  await expect(page.getByRole('dialog', { name: 'Як вести залишки?' })).toBeVisible()
})
