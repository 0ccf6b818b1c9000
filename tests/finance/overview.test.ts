/*
 * Checks the overview's figures: how they react to a new expense, a change of period, a failed
 * read, a running sync and the turn of the day, and where its links lead. Most tests look at the
 * headline card, which shownSum turns into a number where sums are compared. Tests about timing
 * replace the answers of the sync and figure requests and move an installed clock, always in that
 * order: first the new answer, then the time that makes the page ask.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../service'

const card = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
const headline = (page: Page) => card(page, 'Головний показник')
/**
 * Drops everything but digits, so a figure shown as 12 345 грн becomes 12345. A minus sign or
 * decimal comma would vanish as well, so it suits whole sums that are not negative.
 */
const shownSum = async (page: Page) =>
  Number((await headline(page).locator('.ov-figure').innerText()).replace(/\D/g, ''))

test.beforeEach(({ page }) => signIn(page))

test('an expense added from the overview lowers its net profit', async ({ page }) => {
  await page.goto('/#overview/all')
  await expect(headline(page)).toContainText('Чистий прибуток')
  const before = await shownSum(page)
  await page.getByRole('button', { name: 'Додати витрати' }).click()
  const dialog = page.getByRole('dialog', { name: 'Нова витрата' })
  await expect(dialog.getByLabel('Сума, ₴')).toBeFocused()
  await dialog.getByLabel('Сума, ₴').fill('5 000')
  await dialog.getByRole('switch', { name: 'Щомісяця' }).click()
  await dialog.getByRole('button', { name: 'Зберегти' }).click()
  await expect(dialog).toBeHidden()
  await page.goBack()
  // Polls, because going back may show the earlier figure until the new one is read.
  await expect.poll(() => shownSum(page)).toBe(before - 5_000)
  await page.goForward()
  await expect(card(page, 'Витрати за період')).toContainText('5 000 ₴')
  // Going forward returns to the expenses but must not open the form again, although the form was
  // part of the first visit.
  await expect(dialog).toBeHidden()
})

test('old figures are dimmed under a new period, and a failed read is no zero', async ({ page }) => {
  await page.goto('/#overview/all')
  await expect(headline(page)).toContainText('грн')
  // Replaced at once by the promise's resolve, since a promise runs its executor immediately.
  // Calling fail later lets the waiting requests go.
  let fail = () => {}
  const failing = new Promise<void>((resolve) => (fail = resolve))
  // Only requests for seven days are caught, so the figures of the first period load normally and
  // are there to be dimmed.
  await page.route(/\/api\/(kpi|sales\/daily)\?period=7d/, async (route) => {
    await failing
    await route.fulfill({ status: 500, json: {} })
  })
  await page.locator('#ov-period').getByText('7д').first().click()
  // Checked while the requests are still waiting: the card is marked busy until they are answered.
  await expect(headline(page)).toHaveAttribute('aria-busy', 'true')
  fail()
  await expect(headline(page)).toContainText('Не вдалося завантажити')
  await expect(headline(page)).not.toContainText('грн')
  await expect(page.getByText('За цей період продажів немає')).toBeHidden()
  // The handler would refuse the retry too, so it is removed before the button is pressed.
  await page.unrouteAll()
  await headline(page).getByRole('button', { name: 'Спробувати ще раз' }).click()
  await expect(headline(page)).toContainText('У такому темпі за місяць')
})

test('what a sync brings is in the figures as it comes, and what they promise for a year once it is over', async ({
  page,
}) => {
  // One variable drives the whole scene, as both handlers read it at each request: 555 and 666
  // mean that the sync is running, 777 that it has finished and has a time.
  let revenue = 555
  const syncedAt = () => ({ last_synced_at: revenue === 777 ? '2026-01-01T10:00:00Z' : null })
  await page.clock.install()
  await page.route('**/api/sync/state', (route) =>
    route.fulfill({ json: { is_syncing: revenue !== 777, orders: syncedAt() } }),
  )
  await page.route(/\/api\/kpi\?/, (route) => route.fulfill({ json: { orders_count: 1, revenue } }))
  // The wait starts along with the navigation, so that the first sync state cannot slip past.
  await Promise.all([page.waitForResponse('**/api/sync/state'), page.goto('/#overview/all')])
  await expect(headline(page)).toContainText('555')
  revenue = 666
  // runFor fires the timers due on the way, so sixteen seconds let the page ask again and pick up
  // the new sum.
  await page.clock.runFor(16_000)
  await expect(headline(page)).toContainText('666')
  await expect(headline(page)).toContainText('У середньому за день')
  // While the sync runs only the daily average is shown. The projection appears with 777, once the
  // orders are complete.
  await expect(headline(page)).not.toContainText('У такому темпі')
  revenue = 777
  await page.clock.runFor(16_000)
  await expect(headline(page)).toContainText('777')
  await expect(headline(page)).toContainText('У такому темпі')
})

test('figures that stay open overnight are those of the new day', async ({ page }) => {
  await page.clock.install()
  // The sync is fixed as idle, so the later change of figures can come only from the passing of
  // the day.
  await page.route('**/api/sync/**', (route) => route.fulfill({ json: { is_syncing: false } }))
  await Promise.all([page.waitForResponse('**/api/sync/state'), page.goto('/#overview/all')])
  await expect(headline(page)).toContainText('грн')
  // Added after the first figures have shown, so 777 can appear only through a new request.
  await page.route(/\/api\/kpi\?/, (route) => route.fulfill({ json: { orders_count: 1, revenue: 777 } }))
  await page.clock.fastForward(24 * 60 * 60_000)
  await expect(headline(page)).toContainText('777')
})

test('the chart is read by keyboard and as a table', async ({ page }) => {
  await page.goto('/#overview/all')
  await page.getByRole('img', { name: /Стрілки вліво і вправо/ }).press('ArrowRight')
  await expect(page.getByText('сьогодні ще не закінчився')).toBeVisible()
  await page.getByRole('button', { name: 'Показати таблицею' }).click()
  // The row role includes heading rows, so they are part of the 31.
  await expect(card(page, 'Виручка і прибуток по днях').getByRole('row')).toHaveCount(31)
})

test('the parcels at the branch lead to their orders', async ({ page }) => {
  await page.goto('/#overview/all')
  // The request is awaited from before the press, and its address shows that the filter went
  // along.
  const asked = page.waitForRequest(/\/api\/orders\/list.*=arrived/)
  await page.getByRole('button', { name: /у відділенні/ }).click()
  await asked
})

test('the goods that run out lead to the stock’s filter, however late that screen comes', async ({ page }) => {
  await page.goto('/#overview/all')
  // A DevTools session slows the processor fourfold, so the stock screen takes longer to appear
  // and the chosen filter has to wait for it. Such sessions exist only in Chromium.
  const processor = await page.context().newCDPSession(page)
  await processor.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const asked = page.waitForRequest(/\/api\/master-stock.*=low/)
  await page.getByRole('button', { name: 'Усі на складі' }).click()
  await asked
  await processor.send('Emulation.setCPUThrottlingRate', { rate: 1 })
})

test('a hit opens its product’s card', async ({ page }) => {
  await page.goto('/#overview/all')
  // Hits that cannot be pressed are passed over. The name is read before the press, to be compared
  // with the card that opens.
  const hit = page.locator('.ov-hits > button:enabled').first()
  const name = await hit.locator('.ov-cut').innerText()
  await hit.click()
  await expect(page.getByRole('dialog', { name: 'Картка товару' })).toContainText(name)
})
