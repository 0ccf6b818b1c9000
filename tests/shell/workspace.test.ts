import type { Page, Route } from '@playwright/test'
import { UNSEEN_MS } from '../../src/core/doublePress'
import { KEY_PREFIXES } from '../../src/core/outside'
import { expect, signIn, test } from '../service'

const menu = (page: Page) => page.getByRole('navigation', { name: 'Головне меню' })
const entry = (page: Page, name: string) => menu(page).getByRole('button', { name, exact: true })

test('menu, address and history tell the same page', async ({ page }) => {
  await signIn(page)
  await page.goto('/#orders/all')
  await entry(page, 'Склад').click()
  await expect(page).toHaveURL(/#stock$/)
  await expect(entry(page, 'Склад')).toHaveAttribute('aria-current', 'page')
  await entry(page, 'Покупці').click()
  await page.goBack()
  await page.goBack()
  await expect(page).toHaveURL(/#orders\/all$/)
  await expect(entry(page, 'Замовлення')).toHaveAttribute('aria-current', 'page')
  await page.goForward()
  await expect(entry(page, 'Склад')).toHaveAttribute('aria-current', 'page')
  await page.evaluate(() => {
    location.hash = '#nowhere/at/all'
  })
  await expect(page).toHaveURL(/#stock$/)
  await page.reload()
  await expect(entry(page, 'Склад')).toHaveAttribute('aria-current', 'page')
})

test('a new browser opens the orders on a channel that the account has', async ({ page }) => {
  const me = await signIn(page, 'later')
  const shop = { name: 'ФОП Ткач', epicentr_api_token: `${KEY_PREFIXES.epicentr}91d0c7aa34` }
  expect((await page.request.post('/api/shops', { ...me, data: shop })).ok()).toBe(true)
  await page.goto('/#orders')
  await expect(page).toHaveURL(/#orders\/epicentr$/)
})

test('what is typed right after the marketplace was changed stands in the new search', async ({ page }) => {
  await signIn(page)
  await page.goto('/#orders/all')
  await expect(page.locator('tr.row').first()).toBeVisible()
  const search = page.getByRole('searchbox', { name: 'Пошук замовлень' })
  const old = await search.elementHandle()
  await page.getByRole('group', { name: 'Майданчик' }).getByRole('button', { name: 'Prom' }).click()
  await search.click()
  await page.keyboard.type('Олена')
  await expect.poll(() => old?.evaluate((field) => field.isConnected)).toBe(false)
  await expect(search).toHaveValue('Олена')
})

test('a screen takes nothing more while the code of the next one is on its way', async ({ page }) => {
  await signIn(page)
  await page.goto('/#orders/all')
  const search = page.getByPlaceholder('пошук за номером')
  await expect(page.locator('tr.row').first()).toBeVisible()
  const held: Route[] = []
  await page.route('**/CustomersScreen*.js', (route) => void held.push(route))
  await entry(page, 'Покупці').click()
  await expect(search).toBeVisible()
  await expect(search.and(page.locator('[inert] *'))).toBeVisible()
  // Whoever thinks better of it goes on where he was.
  await entry(page, 'Замовлення').click()
  await search.fill('Олена')
  await entry(page, 'Покупці').click()
  for (const route of held) await route.continue()
  await expect(page.getByRole('heading', { name: 'Покупці' })).toBeVisible()
})

test('no entry of the menu moves as a page with the marketplaces opens or goes', async ({ page }) => {
  await signIn(page)
  await page.setViewportSize({ width: 1440, height: 900 })
  await page.goto('/#orders/all')
  const places = () =>
    menu(page)
      .locator('[data-nav]')
      .evaluateAll((entries) => entries.map((entry) => [entry.ariaLabel, entry.getBoundingClientRect().top]))
  const markets = menu(page).getByRole('group', { name: 'Майданчик' })
  await expect(markets).toBeVisible()
  await entry(page, 'Виробництво').scrollIntoViewIfNeeded()
  const before = await places()
  await entry(page, 'Виробництво').click()
  await expect(markets).toBeHidden()
  expect(await places()).toEqual(before)
  await page.goBack()
  await expect(markets).toBeVisible()
  expect(await places()).toEqual(before)
})

test('«Усі» stays chosen on pages that show one marketplace, over Back and a reload', async ({ page }) => {
  await signIn(page)
  await page.goto('/#overview/all')
  await entry(page, 'Аналітика товарів').click()
  await expect(page).toHaveURL(/#products\/prom$/)
  await entry(page, 'Каса').click()
  await entry(page, 'Фінанси').click()
  await page.goBack()
  await expect(page).toHaveURL(/#pos$/)
  await page.goBack()
  await expect(page).toHaveURL(/#products\/prom$/)
  await page.reload()
  await entry(page, 'Склад').click()
  await entry(page, 'Огляд').click()
  await expect(page).toHaveURL(/#overview\/all$/)
})

test('a member is led to a page that he may see, and Back leads out of it', async ({ page }) => {
  await signIn(page, 'packer')
  await page.goto('/#stock')
  await expect(entry(page, 'Склад')).toBeVisible()
  await expect(entry(page, 'Фінанси')).toBeHidden()
  await page.evaluate(() => {
    location.hash = '#finance'
  })
  await expect(page).toHaveURL(/#orders\/\w+$/)
  await entry(page, 'Покупці').click()
  await expect(entry(page, 'Замовлення')).toHaveAttribute('aria-current', 'page')
  await page.goBack()
  await expect(page).toHaveURL(/#stock$/)
})

test('a page that fails shows why, and the menu still works', async ({ page }) => {
  await signIn(page)
  await page.route('**/api/master-stock?*', async (route) =>
    route.fulfill({ json: { ...(await (await route.fetch()).json()), items: [{ sku: 'A', name: {} }] } }),
  )
  await page.goto('/#stock')
  await expect(page.getByRole('alert')).toContainText('Щось пішло не так')
  await entry(page, 'Задачі').click()
  await expect(page.getByRole('heading', { name: 'Задачі' })).toBeVisible()
  await expect(page.getByRole('alert')).toBeHidden()
})

test('the palette by keyboard alone', async ({ page }) => {
  await signIn(page)
  await page.goto('/#tasks')
  await expect(entry(page, 'Задачі')).toBeVisible()
  const palette = page.getByRole('dialog', { name: 'Пошук і дії' })
  const selected = palette.getByRole('option', { selected: true })

  await page.keyboard.press('Control+k')
  await expect(palette.getByRole('combobox')).toBeFocused()
  await page.keyboard.type('розетка замовлення')
  await expect(selected).toHaveText('Замовлення · Rozetka')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(/#orders\/rozetka$/)

  await page.keyboard.press('Control+k')
  await expect(palette.getByRole('combobox')).toHaveValue('')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('ArrowUp')
  await expect(selected).toHaveText('Замовлення · Prom')
  await page.keyboard.press('Escape')
  await expect(palette).toBeHidden()

  const asked = page.evaluate(
    () =>
      new Promise((resolve) =>
        window.addEventListener('kordyx:open-order', (event) => resolve((event as CustomEvent).detail)),
      ),
  )
  await page.keyboard.press('Control+k')
  await page.keyboard.type(' Ab-777 ')
  await expect(selected).toContainText('«Ab-777»')
  await page.keyboard.press('Enter')
  expect(await asked).toEqual({ q: 'Ab-777' })
  await expect(page).toHaveURL(/#orders\/all$/)

  // What lies over the page goes with it.
  await page.evaluate(() => window.dispatchEvent(new CustomEvent('kordyx:open-shops')))
  const shops = page.getByRole('dialog', { name: 'Магазини' })
  await expect(shops).toBeVisible()
  await page.keyboard.press('Control+k')
  await page.keyboard.type('склад')
  await page.keyboard.press('Enter')
  await expect(shops).toBeHidden()
  await expect(page).toHaveURL(/#stock$/)
  await page.goBack()
  await expect(page).toHaveURL(/#orders\/all$/)
})

test('a sync from start to end', async ({ page, clock }) => {
  await page.clock.install()
  await signIn(page)
  await page.goto('/#tasks')
  const sync = menu(page).getByRole('button', { name: /синк|Синхроніз|синхроніз/ })
  const counted = async () => (await (await page.request.get('/api/orders/list', await signIn(page))).json()).total
  const before = await counted()
  await clock.pass(page, 5_000)
  await expect(sync).toHaveAccessibleName(/Останній синк: \d+ хв тому/)
  await sync.click()
  await expect(sync).toHaveAccessibleName('Триває синхронізація…')
  await expect(sync).toBeDisabled()
  // The browser's time is not moved: it could run past the moment in which the button says that it is done.
  await clock.passInService(12_000)
  await expect(sync).toHaveAccessibleName('Синхронізовано')
  await clock.pass(page, 2_500)
  await expect(sync).toHaveAccessibleName('Останній синк: щойно')
  expect(await counted()).toBeGreaterThan(before)
})

test('a refused sync says so; returning to the window syncs at most every two minutes', async ({ page }) => {
  await page.clock.install()
  await signIn(page)
  let asked = 0
  await page.route('**/api/sync/all', (route) => {
    asked++
    return asked === 1
      ? route.fulfill({ status: 500, json: { detail: 'Prom не приймає ключ' } })
      : route.fulfill({ json: { ok: true } })
  })
  // What tells of troubles comes after the first screen.
  await Promise.all([page.waitForResponse('**/assets/Troubles-*.js'), page.goto('/#tasks')])
  const comeBack = () => page.evaluate(() => window.dispatchEvent(new Event('focus')))
  await page.context().setOffline(true)
  await comeBack()
  await page.clock.runFor(1_000)
  expect(asked).toBe(0)
  await page.context().setOffline(false)
  await comeBack()
  const banner = page.getByRole('alert').filter({ hasText: 'Помилка синку: sync failed: 500 · Prom не приймає ключ' })
  await expect(banner).toBeVisible()
  await expect(menu(page).getByRole('button', { name: 'Синхронізовано' })).toBeHidden()
  await banner.getByRole('button', { name: 'Закрити' }).click()
  await expect(banner).toBeHidden()
  await page.clock.runFor(60_000)
  await comeBack()
  await page.clock.runFor(61_000)
  await comeBack()
  await expect.poll(() => asked).toBe(2)
})

test('a poll with the same answer redraws nothing', async ({ page }) => {
  await page.clock.install()
  await page.addInitScript(() => {
    const hook = { supportsFiber: true, inject: () => 1, onCommitFiberUnmount() {}, onPostCommitFiberRoot() {} }
    Object.assign(window, {
      drawn: 0,
      __REACT_DEVTOOLS_GLOBAL_HOOK__: {
        ...hook,
        onCommitFiberRoot: () => Object.assign(window, { drawn: drawn() + 1 }),
      },
    })
    const drawn = () => (window as unknown as { drawn: number }).drawn
  })
  const drawn = () => page.evaluate(() => (window as unknown as { drawn: number }).drawn)
  await signIn(page)
  await page.goto('/#tasks')
  await page.clock.runFor(5_000)
  await expect(entry(page, 'Чати')).toContainText(/\d/)
  // The parts that are on every page come one by one, and draw themselves during the first polls.
  await expect(async () => {
    const before = await drawn()
    const polled = page.waitForResponse('**/api/dropper-orders/pending-count')
    await page.clock.runFor(31_000)
    await (await polled).finished()
    expect(await drawn()).toBe(before)
  }).toPass({ timeout: 40_000 })
})

test('the chosen shop goes with every request; one that is gone is forgotten', async ({ page }) => {
  await signIn(page)
  await page.goto('/#tasks')
  await menu(page)
    .getByRole('button', { name: /^ФОПи · \d/ })
    .click()
  const readFor = (isChosen: boolean) =>
    page.waitForRequest(
      (request) => request.url().endsWith('/api/sync/state') && 'x-active-shop-id' in request.headers() === isChosen,
    )
  const chosen = readFor(true)
  // What the old page still takes would count for a shop that it does not show.
  await page.evaluate(() =>
    addEventListener('pagehide', () => sessionStorage.setItem('left', document.body.hidden ? 'at rest' : 'in use')),
  )
  await page.getByRole('menuitemradio').nth(1).click()
  await chosen
  expect(await page.evaluate(() => sessionStorage.getItem('left'))).toBe('at rest')
  const shown = page.getByRole('button', { name: /^ФОП [^и]/ })
  await expect(shown).toBeVisible()
  await menu(page).getByRole('button', { name: 'Згорнути меню' }).click()
  await expect(shown).toBeVisible()
  for (const width of [1000, 390, 1280]) {
    await page.setViewportSize({ width, height: 720 })
    await expect(shown).toBeVisible()
  }

  await page.route('**/api/shops', (route) => route.fulfill({ json: { shops: [{ id: 977, name: 'Новий' }] } }))
  const forgotten = readFor(false)
  await page.reload()
  await forgotten
})

test('a narrow window shows the chosen marketplace and leads to the till, whose button to pay is in sight', async ({
  page,
}) => {
  await page.setViewportSize({ width: 768, height: 1024 })
  await signIn(page)
  await page.goto('/#orders')
  await page.locator('.market-pick').click()
  await page.getByRole('dialog', { name: 'Площадка' }).getByRole('button', { name: 'Розетка' }).click()
  await expect(page.locator('.market-pick')).toHaveText('Розетка')
  await expect(page.locator('.market-pick')).toBeInViewport({ ratio: 1 })
  await page.setViewportSize({ width: 1024, height: 768 })
  await page.goto('/#tasks')
  await entry(page, 'Продажі').click()
  await page.getByRole('menuitem', { name: 'Каса' }).click()
  await page.locator('.pos-tile').first().click()
  await expect(page.getByRole('button', { name: 'Оплачено — продати' })).toBeInViewport({ ratio: 1 })
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true })

  test('dock and drawer', async ({ page }) => {
    await signIn(page)
    await page.goto('/#tasks')
    await expect(entry(page, 'Продажі')).toHaveAttribute('aria-current', 'page')
    await entry(page, 'Продажі').dblclick()
    await expect(page.getByRole('menu', { name: 'Продажі' })).toBeVisible()
    await page.keyboard.press('Escape')
    // A finger's click comes after the drawer, and must not fall onto it.
    await entry(page, 'Меню').tap()
    const drawer = page.getByRole('dialog', { name: 'Меню' })
    await expect(drawer.getByRole('button', { name: 'Задачі' })).toHaveAttribute('aria-current', 'page')
    await drawer.getByRole('button', { name: 'Склад' }).click()
    await expect(drawer).toBeHidden()
    await entry(page, 'Продажі').click()
    await expect(page.getByRole('menu', { name: 'Продажі' })).toBeVisible()
    await page.goBack()
    await expect(page.getByRole('menu', { name: 'Продажі' })).toBeHidden()
    await page.goForward()
    await entry(page, 'Меню').click()
    await expect(drawer).toBeVisible()
    await page.goBack()
    await expect(drawer).toBeHidden()
    await expect(page).toHaveURL(/#stock$/)

    // Sooner it would be the second half of a double press.
    await page.waitForTimeout(UNSEEN_MS)
    await entry(page, 'Меню').click()
    const pull = async (by: number) => {
      const grip = await drawer.getByRole('heading', { name: 'Меню' }).boundingBox()
      if (!grip) throw new Error('No drawer')
      await page.mouse.move(grip.x + 5, grip.y + 5)
      await page.mouse.down()
      await page.mouse.move(grip.x + 5 + by, grip.y + 5, { steps: 12 })
      await page.waitForFunction(() => new Promise((resolve) => setTimeout(() => resolve(true), 100)))
      await page.mouse.up()
    }
    await pull(100)
    await expect(drawer).toBeVisible()
    await pull(135)
    await expect(drawer).toBeHidden()
  })
})

test('a menu opens in an older Safari, which cannot tell what is visible', async ({ page }) => {
  await page.setViewportSize({ width: 375, height: 667 })
  await page.addInitScript(() => {
    Reflect.deleteProperty(Element.prototype, 'checkVisibility')
  })
  await signIn(page)
  await page.goto('/#orders/all')
  await menu(page).getByRole('button', { name: 'Продажі' }).click()
  await page.getByRole('menuitem', { name: 'Рахунки' }).click()
  await expect(page).toHaveURL(/#invoices/)
})
