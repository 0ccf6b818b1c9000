import { settled } from '../../scripts/settled.mjs'
import { expect, signIn, test } from '../service'

/** Asked for by the first page itself, before its code is there. */
const AT_ONCE = ['/api/auth/me', '/api/me/ui-prefs', '/api/shops']
const A_LINE = 18

/** `answer` brings what somebody works with, `place` is seen from then on. A place of its size is remembered from a visit before. */
const SCREENS = [
  { name: 'orders/all', answer: '/api/orders/list', place: '.ord-no' },
  { name: 'stock', answer: '/api/master-stock?', place: '.stock-row' },
  { name: 'stock', answer: '/api/master-stock?', place: '.stock-row', width: 390 },
  { name: 'finance', answer: '/api/finance/pnl', place: '[aria-label="Витрати за період"]' },
  { name: 'products/prom', answer: '/api/products/decision', place: '.prd-table tbody tr' },
  { name: 'overview/all', answer: '/api/kpi', place: '[data-card="low"]', remembered: 'kx_place:overview:low' },
  { name: 'chats', answer: '/api/chats?', place: '.chats-filters > button', remembered: 'kx_last:chat_counts' },
  {
    name: 'automations',
    answer: '/api/automations/standard',
    place: '[aria-label="Про кожне нове замовлення"]',
    remembered: 'kx_place:alert_channels',
  },
  { name: 'suppliers', answer: '/api/suppliers/feeds', place: '.feed-grid button', remembered: 'kx_place:suppliers' },
]

for (const { name, answer, place, remembered, width = 1280 } of SCREENS)
  test(`what comes late moves nothing on #${name}, ${width} px wide`, async ({ page }) => {
    await page.setViewportSize({ width, height: 800 })
    await signIn(page)
    if (remembered) {
      await page.goto(`/#${name}`)
      await expect.poll(() => page.evaluate((key) => localStorage.getItem(key), remembered)).toBeTruthy()
      await page.goto('about:blank')
    }
    let release = () => {}
    const late = new Promise<void>((resolve) => {
      release = resolve
    })
    await page.route('**/api/**', async (route) => {
      const address = route.request().url()
      if (![...AT_ONCE, answer].some((first) => address.includes(first))) await late
      await route.fallback()
    })
    await page.goto(`/#${name}`)
    const seen = page.locator(place).first()
    await seen.waitFor()
    const corner = () => seen.evaluate((element) => element.getBoundingClientRect().toJSON() as DOMRect)
    const before = await corner()
    release()
    await settled(page, 400)
    const { left, top } = await corner()
    expect(Math.hypot(left - before.left, top - before.top)).toBeLessThan(A_LINE)
  })

test('a place that is too high today is given back only when nobody points at the rows', async ({ page, clock }) => {
  await page.clock.install()
  await signIn(page)
  const remembered = () => page.evaluate(() => localStorage.getItem('kx_place:stock'))
  await page.addInitScript(() => localStorage.setItem('kx_place:stock', `${innerWidth}:300`))
  await page.goto('/#stock')
  const row = page.locator('.stock-row').first()
  const top = () => row.evaluate((element) => element.getBoundingClientRect().top)
  await row.hover()
  const before = await top()
  const passAndLook = () => clock.pass(page, 5_000).then(remembered)
  await expect.poll(passAndLook).not.toContain(':300')
  expect(await top()).toBe(before)
  await page.mouse.move(5, 5)
  await expect.poll(top).toBeLessThan(before - 100)
})

test('a notice that was put away leaves no gap at the next visit', async ({ page, clock }) => {
  await page.clock.install()
  await signIn(page)
  const hint = {
    id: 'no_np',
    section: 'orders',
    severity: 'warning',
    title: 'Нову Пошту не підключено',
    dismissable: true,
  }
  await page.route('**/api/me/setup-status', (route) => route.fulfill({ json: { hints: [hint] } }))
  await page.goto('/#orders/all')
  const remembered = () => page.evaluate(() => localStorage.getItem('kx_place:orders'))
  await expect.poll(() => clock.pass(page, 5_000).then(remembered)).toMatch(/:[1-9]/)
  await page.getByRole('button', { name: 'Сховати на день' }).click()
  await expect.poll(remembered).toMatch(/:0$/)
})

test('a dialog over a short page moves nothing of it', async ({ page }) => {
  await signIn(page)
  await page.goto('/#invoices')
  await page.getByRole('button', { name: 'Прострочено', exact: true }).click()
  const row = page.locator('.inv-list li')
  await expect(row).toHaveCount(1)
  const right = () => row.evaluate((element) => element.getBoundingClientRect().right)
  const before = await right()
  await row.getByRole('button').click()
  await expect(page.getByRole('dialog')).toBeVisible()
  expect(await right()).toBeCloseTo(before, 0)
})
