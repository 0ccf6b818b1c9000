import { answer } from '../questions'
import { expect, loseAnswer, signIn, test } from '../service'

test.beforeEach(async ({ page }) => {
  await page.clock.install()
  await signIn(page)
})

test('the wait for a scan at Prom survives a reload and ends', async ({ page, clock }) => {
  test.slow()
  const openCard = () => page.getByRole('button', { name: 'Деталі →' }).first().click()
  await page.goto('/#products/prom')
  await page.route('**/refresh-product/**', (route) => route.fulfill({ json: { ok: true } }))
  await openCard()
  const asked = page.waitForRequest('**/refresh-product/**')
  await page.getByRole('button', { name: '↻ Оновити' }).click()
  await expect(page.getByText('Шукаю продавців цього товару')).toBeVisible()
  await page.reload()
  await openCard()
  await expect(page.getByRole('button', { name: /Шукаю…/ })).toBeDisabled()

  const scan = await asked
  await page.request.post(scan.url(), { headers: { authorization: scan.headers().authorization ?? '' } })
  await clock.passInService(6_000)
  await expect(page.getByText('Оновлено щойно')).toBeVisible()
})

test('ending discounts are extended until a typed day, and once by a button that is pressed twice', async ({
  page,
}) => {
  const sent: unknown[] = []
  page.on('request', (request) => request.url().includes('bulk-extend') && sent.push(request.postDataJSON()))
  await page.addInitScript(() => sessionStorage.setItem('kx_pending_filter_products', 'discount_ending'))
  await page.goto('/#products/prom')
  await page.locator('tbody label').first().click()
  await page.getByLabel('до дати').pressSequentially('01012027')
  await expect(page.getByText('1 товарів до 01.01.2027')).toBeVisible()
  await page.locator('label', { has: page.getByRole('checkbox', { name: 'Обрати всі на сторінці' }) }).click()
  await page.getByRole('button', { name: '+30 дн' }).dblclick()
  await answer(page, 'Продовжити')
  await expect(page.getByText(/товарів \+30 днів/)).toBeVisible()
  expect(sent).toMatchObject([{ extend_to_date: '2027-01-01' }, { extend_days: 30 }])
})

test('discounts whose extension has lost its answer are offered no more days', async ({ page, clock }) => {
  await loseAnswer(page, '**/bulk-extend-discount')
  await page.addInitScript(() => sessionStorage.setItem('kx_pending_filter_products', 'discount_ending'))
  await page.goto('/#products/prom')
  await page.locator('tbody label').first().click()
  const bar = page.getByRole('region', { name: 'Продовження знижок' })
  await bar.getByRole('button', { name: '+7 дн' }).click()
  await answer(page, 'Продовжити')
  await clock.pass(page, 5_000)
  await expect(bar).toBeHidden()
})

test('a handed address starts one run, which is followed to its report and its sellers', async ({ page, clock }) => {
  test.slow()
  // A slow run is not over by itself, however long the page takes.
  await page.goto(`/#market?url=${encodeURIComponent('https://prom.ua/ua/search?search_term=плед&slow')}`)
  await expect(page.getByText(/Запускаємо аналіз|Аналізуємо: Плед/)).toBeVisible()
  await expect(page).toHaveURL(/#market$/)
  await clock.pass(page, 4_000)
  await expect(page.getByText('Аналізуємо: Плед')).toBeVisible()
  await clock.passInService(90_000)
  await expect(page.getByRole('heading', { name: 'Плед Prom' })).toBeVisible()
  await page
    .getByRole('region', { name: /Топ продавців/ })
    .getByRole('button')
    .first()
    .click()
  await expect(page.getByRole('dialog')).toContainText('зрізів за 90 днів')
})

test('the hint about ending discounts leads to Prom, whichever marketplace was chosen', async ({ page }) => {
  await page.goto('/#overview/rozetka')
  await page
    .getByText(/Prom закінчу/)
    .locator('xpath=ancestor::*[.//button][1]')
    .getByRole('button', { name: 'Показати' })
    .click()
  await expect(page).toHaveURL(/#products\/prom$/)
  await expect(page.getByRole('checkbox', { name: 'Обрати всі на сторінці' })).toBeAttached()
})

test('a window whose sales cannot be read shows no figures of the window before it', async ({ page }) => {
  await page.route('**/*window_days=7', (route) => route.fulfill({ status: 500, json: {} }))
  await page.goto('/#products/prom')
  await page.getByRole('button', { name: 'Деталі →' }).first().click()
  const card = page.getByRole('dialog', { name: 'Картка товару' })
  await expect(card.getByText('Продано по листингу')).toBeVisible()
  await card.getByText('7д', { exact: true }).click()
  await expect(card.getByRole('region', { name: 'Продажі по ФОПах · 7 дн' }).getByRole('alert')).toBeVisible()
  await expect(card.getByText('Продано по листингу')).toBeHidden()
  await expect(card.getByText('Конкуренти на Prom')).toBeVisible()
})

test('renewed advice is read anew, and a competitor that could not be hidden comes back', async ({ page }) => {
  await page.goto('/#products/prom')
  const advice = page.getByRole('region', { name: 'Поради ШІ' })
  const cards = advice.getByRole('article')
  await expect(cards.first()).toBeVisible()
  const asked: (string | null)[] = []
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    if (pathname.endsWith('/ai_insights')) asked.push(searchParams.get('force'))
  })
  // Only the plain address tells what holds now.
  await page.route('**/ai_insights?*force=true', (route) => route.fulfill({ json: { insights: [] } }))
  await advice.getByRole('button', { name: 'Оновити' }).click()
  await expect.poll(() => asked).toEqual(['true', null])
  await expect(cards.first()).toBeVisible()

  await page.route('**/competitor-exclusions?*', (route) =>
    route.request().method() === 'POST'
      ? route.fulfill({ status: 409, json: { detail: 'Не вийшло' } })
      : route.continue(),
  )
  await advice
    .getByRole('button', { name: /Показати конкурентів/ })
    .first()
    .click()
  const hide = advice.getByRole('button', { name: 'Це не мій конкурент' })
  await expect(hide.first()).toBeVisible()
  const count = await hide.count()
  await hide.first().click()
  await expect(advice.getByText('Не вийшло')).toBeVisible()
  await expect(hide).toHaveCount(count)
})

test('a report that has slept over midnight is read again, with its advice', async ({ page }) => {
  const synced = page.waitForResponse('**/api/sync/state')
  await page.goto('/#products/prom')
  await (await synced).finished()
  await expect(page.getByText(/^(щойно|оновлено) · 11:\d\d$/)).toBeVisible()
  const read = ['decision', 'ai_insights'].map((what) => page.waitForRequest(`**/api/products/${what}?*`))
  await page.clock.fastForward(24 * 60 * 60_000)
  await Promise.all(read)
  await expect(page.getByText(/^оновлено · 15\.12 11:\d\d$/)).toBeVisible()
})
