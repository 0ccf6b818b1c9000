/*
 * Plays the ways in which a stored session is accepted, refused, replaced or ended, and looks at
 * what the visitor sees and which keys stay in localStorage. The keys are put there before the
 * first load: real tokens from the login endpoint where the server must accept them, plain words
 * where it must refuse. Routes then play a server or a bundle in trouble. The last two tests count
 * document loads, because recovery there is one reload that must not become a loop.
 */
import type { Page, Route } from '@playwright/test'
import { expect, test } from '../service'

/**
 * Asks the API directly, so the token does not pass through the page: the test decides under which
 * key it is stored.
 */
async function newToken(page: Page, name = 'owner') {
  const data = { email: `${name}@demo.test`, password: 'kordyx-demo' }
  const answer = await page.request.post('/api/auth/login', { data })
  return (await answer.json()).token as string
}
/** Puts keys into the browser's storage before the first page load, and only then. */
const store = (page: Page, keys: Record<string, string>) =>
  page.addInitScript((keys) => {
    // An init script runs again at every load of the page. Without this flag a key that the page
    // has removed would be back after a reload, and the checks for null would fail. sessionStorage
    // fits, as it outlives a reload of the tab.
    if (sessionStorage.getItem('is-filled')) return
    sessionStorage.setItem('is-filled', '1')
    for (const [key, value] of Object.entries(keys)) localStorage.setItem(key, value)
  }, keys)
const stored = (page: Page, key: string) => page.evaluate((key) => localStorage.getItem(key), key)
const workspace = (page: Page) => page.getByRole('heading', { name: 'Замовлення' }).first()
const landing = (page: Page) => page.getByRole('heading', { name: 'Блимаш помічає все' })

// Three kinds of trouble: an error status, a 200 that carries HTML where data is expected, and a
// handler that neither fulfils nor continues the route, so the request stays open until the page
// gives it up.
for (const [name, answer] of [
  ['fails', (route: Route) => route.fulfill({ status: 502, body: '<h1>Bad Gateway</h1>' })],
  ['answers with a page', (route: Route) => route.fulfill({ contentType: 'text/html', body: '<h1>Soon</h1>' })],
  ['never answers', () => {}],
] as const)
  test(`a server that ${name} keeps nobody waiting without a word and ends no session`, async ({ page }) => {
    const token = await newToken(page)
    await store(page, { kordyx_token: token, theme: 'light' })
    // Installed before the page loads, so that its timers run on a clock the test can push
    // forward.
    await page.clock.install()
    let asked = 0
    await page.route('**/api/auth/me', (route) => {
      asked++
      return answer(route)
    })
    await page.goto('/#orders')
    await expect(page.getByRole('status')).toContainText('Kordyx…')
    await page.evaluate(() => {
      // CSS animations do not follow the installed clock, so those that run once are brought to
      // their end here. Endless ones are left out, as `finish()` throws on them.
      for (const movement of document.getAnimations())
        if (movement.effect?.getTiming().iterations === 1) movement.finish()
    })
    await expect(page.getByText('Триває довше, ніж зазвичай')).toBeVisible()
    // Each round moves the page's time by five seconds and then looks for 50 ms only. The number
    // of rounds is left open, the number of requests is not.
    await expect(async () => {
      await page.clock.runFor(5000)
      await expect(page.getByRole('alert')).toContainText('Сервер не відповідає', { timeout: 50 })
    }).toPass({ intervals: [20] })
    // The same for all three kinds of trouble: nine questions by the time the alert shows.
    expect(asked).toBe(9)
    expect(await stored(page, 'kordyx_token')).toBe(token)
    // Nothing is pressed after the server is back: the page has to ask again by itself within ten
    // seconds of its clock.
    await page.unroute('**/api/auth/me')
    await page.clock.runFor(10_000)
    await expect(workspace(page)).toBeVisible()
  })

test('a refused session ends, once, and its shop with it', async ({ page }) => {
  await store(page, { kordyx_token: 'old', kordyx_user: '{"id":1}', kordyx_active_shop_id: '7' })
  let loads = 0
  page.on('load', () => loads++)
  await page.goto('/#orders')
  await expect(landing(page)).toBeVisible()
  for (const key of ['kordyx_token', 'kordyx_user', 'kordyx_active_shop_id']) expect(await stored(page, key)).toBeNull()
  // The one load is the visit itself, so the landing has to appear without a reload.
  expect(loads).toBe(1)
})

test('an operator whose acting session has ended is himself again', async ({ page }) => {
  const token = await newToken(page, 'operator')
  // The main key holds a token that is refused, the backup a good one. The good one has to be
  // moved, not copied: afterwards the main key equals it and the backup is null.
  await store(page, { kordyx_token: 'old', kordyx_token_admin_backup: token, kordyx_impersonation_email: 'a@b.test' })
  await page.goto('/#orders')
  await expect(workspace(page)).toBeVisible()
  expect(await stored(page, 'kordyx_token')).toBe(token)
  expect(await stored(page, 'kordyx_token_admin_backup')).toBeNull()
})

test('an acting session that ends at work costs the operator nothing, though many requests are refused', async ({
  page,
}) => {
  const [own, acting] = [await newToken(page, 'operator'), await newToken(page)]
  await store(page, { kordyx_token: acting, kordyx_token_admin_backup: own, kordyx_impersonation_email: 'a@b.test' })
  await page.goto('/#orders')
  await expect(workspace(page)).toBeVisible()
  // Refuses by the token that was sent, not by the address. Requests with the operator's own token
  // go through, so the page recovers only by changing the token it sends.
  await page.route('**/api/**', (route, request) =>
    request.headers().authorization === `Bearer ${acting}`
      ? route.fulfill({ status: 401, json: {} })
      : route.continue(),
  )
  // A poll may have been refused before: then the page is reloading already.
  await page.evaluate(() => window.dispatchEvent(new Event('focus'))).catch(() => {})
  await expect(page.getByRole('button', { name: /Перегляд як/ })).toBeHidden()
  await expect(workspace(page)).toBeVisible()
  // The page may still be reloading.
  await expect.poll(() => stored(page, 'kordyx_token').catch(() => null)).toBe(own)
})

test('signing out in one tab closes the workspace in the others', async ({ page, context }) => {
  await store(page, { kordyx_token: await newToken(page) })
  await page.goto('/#orders')
  await expect(workspace(page)).toBeVisible()
  const other = await context.newPage()
  // A picture of the same origin shares localStorage but runs none of the workspace's code. A
  // second tab is needed because the storage event goes to the other documents, not to the one
  // that made the change.
  await other.goto('/favicon.svg')
  // `clear()` is announced by one event whose key is null, so a listener that waits for a certain
  // key's name would not notice it.
  await other.evaluate(() => localStorage.clear())
  await expect(landing(page)).toBeVisible()
})

test('a token in the address signs in and leaves the address', async ({ page }) => {
  const token = await newToken(page)
  // Both keys hold leftovers of other sessions. The token from the address has to replace the
  // first, and the second has to go.
  await store(page, { kordyx_token: 'sellers', kordyx_token_admin_backup: 'operators' })
  await page.goto(`/?auth_token=${token}&signup=1&lang=uk#orders`)
  await expect(workspace(page)).toBeVisible()
  expect(await stored(page, 'kordyx_token')).toBe(token)
  // By it whoever signs out would become the operator.
  expect(await stored(page, 'kordyx_token_admin_backup')).toBeNull()
  // `auth_token` and `signup` have left the query, while `lang` and the hash are still there.
  expect(page.url()).toContain('/?lang=uk#orders')
})

test('a refused token in the address leaves the stored session alone, and no later one is thrown out by it', async ({
  page,
}) => {
  await store(page, { kordyx_token: 'mine' })
  await page.goto('/?auth_token=wrong')
  await expect(page.getByRole('heading', { name: 'Вхід' })).toBeVisible()
  expect(await stored(page, 'kordyx_token')).toBe('mine')
  await page.getByLabel('Email').fill('owner@demo.test')
  await page.getByPlaceholder('Пароль').fill('kordyx-demo')
  await page.getByRole('button', { name: 'Увійти', exact: true }).click()
  await expect(page.locator('.kx-main')).toBeVisible()
  // After signing in by hand the session has to stand a fresh load too, with nothing left of the
  // refused token that could end it.
  await page.reload()
  await expect(page.locator('.kx-main')).toBeVisible()
  // Nobody has chosen the sign-in screen's dark for the workspace.
  expect(await stored(page, 'theme')).toBeNull()
})

test('a bundle that is gone reloads the page once, then the page says so and reports it', async ({ page }) => {
  await store(page, { kordyx_token: await newToken(page) })
  const reports: string[] = []
  page.on('request', (request) => {
    if (request.url().endsWith('/api/auth/client-error')) reports.push(request.postData() ?? '')
  })
  // The watchdog of the start page has had its own reload.
  await page.addInitScript(() => sessionStorage.setItem('kx_asset_reload', String(Date.now())))
  let loads = 0
  page.on('domcontentloaded', () => loads++)
  await page.route('**/assets/Workspace-*.js*', (route) => route.fulfill({ status: 404 }))
  await page.goto('/#orders')
  await expect(page.getByRole('alert')).toContainText('Не вдалося відкрити сторінку')
  // The visit and one reload. The bundle is still refused at the second load, so a page that kept
  // no count of its tries would go on reloading.
  expect(loads).toBe(2)
  // Other reports may have been sent as well, so one of the right kind is enough. It is polled
  // because the report may leave after the alert shows.
  await expect.poll(() => reports.some((report) => JSON.parse(report).kind === 'react-root')).toBe(true)
  await page.unroute('**/assets/Workspace-*.js*')
  await page.getByRole('button', { name: 'Оновити сторінку' }).click()
  await expect(workspace(page)).toBeVisible()
})

test('a crash of the shell reloads the page; a second one within seconds says so and leads on', async ({ page }) => {
  await store(page, { kordyx_token: await newToken(page), kordyx_channels: '["prom"]' })
  let loads = 0
  page.on('domcontentloaded', () => loads++)
  await page.addInitScript(() => {
    // The true method is kept before it is replaced. A reload brings a new document with its own
    // prototype, so the patches do not pile up.
    const { add } = DOMTokenList.prototype
    DOMTokenList.prototype.add = function (...names) {
      // The shell does this while it mounts.
      if (names.includes('kx-zoom') && !localStorage.getItem('mended')) throw new Error('broken on purpose')
      add.apply(this, names)
    }
  })
  await page.goto('/#stock')
  const crash = page.getByRole('alert').filter({ hasText: 'Щось пішло не так на цьому екрані' })
  await expect(crash).toContainText('broken on purpose')
  // The first crash led to the reload, the second to the alert: two loads in all.
  expect(loads).toBe(2)
  // localStorage outlives a reload, so the patch, which is put in anew at each load, finds the key
  // and lets the class through from now on.
  await page.evaluate(() => localStorage.setItem('mended', '1'))
  await crash.getByRole('button', { name: 'На замовлення' }).click()
  await expect(workspace(page)).toBeVisible()
})
