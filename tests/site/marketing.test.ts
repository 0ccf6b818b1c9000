import { expect, signIn, test } from '../service'

for (const [address, heading, title] of [
  ['/mozhlyvosti/SKLAD', 'Спільний склад для Prom', /^Спільний склад .+ — Kordyx$/],
  ['/mozhlyvosti/nemaye', 'Можливості Kordyx', /^Можливості Kordyx — /],
  ['/dlya-kogo', 'Для кого Kordyx', /^Для кого Kordyx — /],
  ['/dlya-kogo/kilka-fop', 'Кілька ФОПів: усі магазини', /^Kordyx для: Кілька ФОПів — Усі/],
  ['/integrations/telegram', 'Telegram і Kordyx', /^Telegram і Kordyx: особистий/],
  ['/integrations/api', '32 інтеграцій, що вже працюють', /^Інтеграції Kordyx: 32 сервісів/],
  ['/changelog', 'Що нового в Kordyx', /^Що нового в Kordyx — /],
  ['/', 'Блимаш помічає все', /Kordyx/],
] as const)
  test(`${address} shows "${heading}" with all its pictures, within a phone's width`, async ({ page }) => {
    await page.setViewportSize({ width: 360, height: 740 })
    await page.goto(address)
    await expect(page.getByRole('main').getByRole('heading', { level: 1 })).toContainText(heading)
    await expect(page).toHaveTitle(title)
    await expect(page).toHaveURL(address)
    const faults = await page.evaluate(async () => {
      const load = (address: string) =>
        Object.assign(new Image(), { src: address })
          .decode()
          .then(
            () => [],
            () => address,
          )
      const addresses = [...document.querySelectorAll('img, video')].map(
        (one) => one.getAttribute('poster') ?? one.getAttribute('src') ?? '',
      )
      const tooWide = [...document.querySelectorAll('.site-bar > *, h1, h2, .site-card, .site-button')].filter(
        (one) => one.getBoundingClientRect().right > innerWidth,
      )
      return [...(await Promise.all(addresses.map(load))).flat(), ...tooWide.map((one) => one.textContent)]
    })
    expect(faults).toEqual([])
  })

test('a link to a module’s anchor opens the page there', async ({ page }) => {
  await page.goto('/mozhlyvosti#finansy')
  await expect(page.getByRole('heading', { name: 'Фінанси: витрати' })).toBeInViewport()
  await expect(page.getByRole('navigation', { name: 'Розділи' })).toBeInViewport()
})

test('a signed-in seller reads a page and its offer, and stays signed in', async ({ page }) => {
  await signIn(page)
  await page.goto('/integrations/prom')
  await page.getByRole('button', { name: 'Договір оферти' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Закрити' }).click()
  await page.goto('/#orders')
  await expect(page.getByRole('heading', { name: 'Замовлення', exact: true })).toBeVisible()
})

test('the changelog grows by forty entries, and a tab begins anew', async ({ page }) => {
  await page.goto('/changelog')
  const entries = page.getByRole('article')
  await page.getByRole('button', { name: 'Показати ще' }).click()
  await expect(entries).toHaveCount(80)
  await page.getByRole('tab', { name: 'Замовлення' }).click()
  await expect(entries).toHaveCount(40)
  await expect(entries.filter({ hasNotText: 'Замовлення' })).toHaveCount(0)
})

test('the whole menu fits the narrowest window that shows it', async ({ page }) => {
  await page.setViewportSize({ width: 980, height: 740 })
  await page.goto('/integrations')
  await expect(page.getByRole('navigation', { name: 'Головне меню' })).toContainText('Головна')
  await page.evaluate(() => document.fonts.ready)
  expect(await page.locator('.site-bar').evaluate((bar) => bar.scrollWidth - bar.clientWidth)).toBe(0)
})

test('on a phone, a section that the address names begins below the header', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 740 })
  await page.goto('/#compare')
  const label = page.locator('#compare .site-eyebrow')
  await expect(label).toBeInViewport()
  expect((await label.boundingBox())?.y).toBeGreaterThanOrEqual(60)
})
